import { chooseFiles } from './choose-file'
import type { MediaCaptureFile } from './media-upload'

/** Gives the files that the user hands over: none when she thinks better of it. */
export async function pickLocalFiles(types: string, multiple = false): Promise<MediaCaptureFile[]> {
  return (await chooseFiles(types, { multiple })).map((file) => ({
    uri: URL.createObjectURL(file),
    fileName: file.name,
    mimeType: file.type,
    fileSize: file.size,
  }))
}
