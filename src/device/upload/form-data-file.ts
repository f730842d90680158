/**
 * Makes a local file a part of a multipart form: `form.append('file', await createFormDataFile(uri,
 * name, type))`. Nothing is read in advance.
 */
export const createFormDataFile = async (uri: string, name: string, type: string): Promise<Blob> =>
  // A file as phones name it: they read its content when they send the form.
  ({ uri, type, name }) as unknown as Blob
