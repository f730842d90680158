import { getDocumentAsync } from 'expo-document-picker'
import type { MediaCaptureFile } from './media-upload'

/** Gives the files that the user hands over: none when she thinks better of it. */
export async function pickLocalFiles(types: string, multiple = false): Promise<MediaCaptureFile[]> {
  const type = types.split(',')
  const { assets } = await getDocumentAsync({ type, multiple, copyToCacheDirectory: true })
  return (assets ?? []).map(({ uri, name, mimeType = '', size }) => ({
    uri,
    fileName: name,
    mimeType,
    fileSize: size,
  }))
}
