import { File, Paths } from 'expo-file-system'

export const readLocalFile = (uri: string): Promise<Uint8Array> => new File(uri).bytes()

/** Writes a new file into the app's cache, and gives its address. */
export function writeLocalFile(name: string, bytes: Uint8Array<ArrayBuffer>, _type: string) {
  const file = new File(Paths.cache, name)
  file.write(bytes)
  return file.uri
}
