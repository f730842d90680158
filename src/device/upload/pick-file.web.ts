import { chooseFile } from './choose-file'
import type { PickedFile } from './cos-upload'

/** Lets the user pick a photo. Browsers ask for no right: she hands over the one file. */
export const pickPhoto = (): Promise<PickedFile | 'denied' | null> => pickDocument('image/*')

export async function pickDocument(type: string): Promise<PickedFile | null> {
  const file = await chooseFile(type)
  if (!file) return null
  const { name, size, type: mimeType } = file
  return { uri: URL.createObjectURL(file), size, name, mimeType: mimeType || undefined }
}
