import { useRef, useState } from 'react'
import { messageOf } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { type PickedPhoto, pickPhotos } from './pick-photos'
import { uploadPhoto } from './review-requests'
import { MOST_PHOTOS } from './review-rules'

/** The photos of a review, by their addresses. */
export function useReviewPhotos() {
  const [photos, setPhotos] = useState<string[]>([])
  const [isUploading, setUploading] = useState(false)
  /** The same photos for whoever has waited for an upload: what it was drawn with is older. */
  const held = useRef(photos)
  const upload = useRef(Promise.resolve(true))

  function hold(next: string[]) {
    held.current = next
    setPhotos(next)
  }

  async function addPhotos() {
    const room = MOST_PHOTOS - photos.length
    if (room <= 0) return Alert.alert('提示', `最多上传${MOST_PHOTOS}张图片`)
    const picked = await pickPhotos(room)
    if (picked === 'denied') return Alert.alert('提示', '需要相册权限才能选择图片')
    if (picked.length > 0) upload.current = store(picked)
  }

  /** All of them or none; false for none. */
  async function store(picked: PickedPhoto[]): Promise<boolean> {
    setUploading(true)
    try {
      const added: string[] = []
      for (const photo of picked) {
        const url = await uploadPhoto(photo)
        if (url) added.push(url)
      }
      hold([...held.current, ...added].slice(0, MOST_PHOTOS))
      return true
    } catch (error) {
      Alert.alert('上传失败', messageOf(error, '图片上传失败，请重试'))
      return false
    } finally {
      setUploading(false)
    }
  }

  return {
    photos,
    isUploading,
    addPhotos,
    removePhoto: (url: string) => hold(held.current.filter((one) => one !== url)),
    /** All photos, once none is under way; nothing when one of those gets lost. */
    settled: async () => (isUploading && !(await upload.current) ? undefined : held.current),
  }
}
