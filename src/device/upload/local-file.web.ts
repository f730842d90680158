export async function readLocalFile(uri: string): Promise<Uint8Array> {
  return new Uint8Array(await (await fetch(uri)).arrayBuffer())
}

/** Browsers have no cache folder: the file lives in memory, until the page is left. */
export const writeLocalFile = (_name: string, bytes: Uint8Array<ArrayBuffer>, type: string) =>
  URL.createObjectURL(new Blob([bytes], { type }))
