/** Makes a local file a part of a multipart form. The browser reads it when the form is sent. */
export async function createFormDataFile(uri: string, name: string, type: string): Promise<Blob> {
  const content = await (await fetch(uri)).blob()
  return new File([content], name, { type })
}
