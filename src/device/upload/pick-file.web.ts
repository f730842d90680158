import type { PickedFile } from './cos-upload'

/** Browsers ask for no right: the user hands over the one file. */
export const pickPhoto = (): Promise<PickedFile | 'denied' | null> => pickDocument('image/*')

export function pickDocument(type: string): Promise<PickedFile | null> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = type
    input.oncancel = () => resolve(null)
    input.onchange = () => {
      const file = input.files?.[0]
      if (!file) return resolve(null)
      const { name, size, type: mimeType } = file
      resolve({ uri: URL.createObjectURL(file), size, name, mimeType: mimeType || undefined })
    }
    input.click()
  })
}
