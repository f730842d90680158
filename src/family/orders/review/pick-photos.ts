import { pickFromAlbum } from '@/device/upload/pick-from-album'

export interface PickedPhoto {
  uri: string
  mimeType?: string
}

/**
 * Lets the user pick photos. Gives none when she picks none, and "denied" when the photo library is
 * closed to the app.
 */
export const pickPhotos = (most: number): Promise<PickedPhoto[] | 'denied'> =>
  pickFromAlbum({
    mediaTypes: ['images'],
    quality: 0.8,
    allowsMultipleSelection: true,
    selectionLimit: most,
  })
