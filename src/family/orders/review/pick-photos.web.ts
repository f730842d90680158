import type { PickedPhoto } from './pick-photos'

/** Lets the user pick photos. Browsers ask for no right, and know no limit either. */
export function pickPhotos(most: number): Promise<PickedPhoto[] | 'denied'> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    input.multiple = most > 1
    input.oncancel = () => resolve([])
    input.onchange = () => {
      const files = [...(input.files ?? [])].slice(0, most)
      resolve(files.map((file) => ({ uri: URL.createObjectURL(file), mimeType: file.type })))
    }
    input.click()
  })
}
