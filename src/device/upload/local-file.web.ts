export async function readLocalFile(uri: string): Promise<Uint8Array> {
  return new Uint8Array(await (await fetch(uri)).arrayBuffer())
}

/**
 * Keeps a file in memory, until the page is left, and gives its address: browsers have no cache
 * folder.
 */
export const writeLocalFile = (_name: string, bytes: Uint8Array<ArrayBuffer>, type: string) =>
  URL.createObjectURL(new Blob([bytes], { type }))
