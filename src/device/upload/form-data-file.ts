import { File } from 'expo-file-system'

/**
 * Makes a local file a part of a multipart form: `form.append('file', await createFormDataFile(uri,
 * name, type))`. Nothing is read in advance.
 */
export async function createFormDataFile(uri: string, name: string, type: string): Promise<Blob> {
  // XMLHttpRequest streams the file from its address; `fetch` of phones asks the part for its
  // bytes instead. The function stays hidden from the bridge, which cannot carry one.
  const part = Object.defineProperty({ uri, type, name }, 'bytes', {
    value: () => new File(uri).bytes(),
  })
  return part as unknown as Blob
}
