import { useRef } from 'react'
import { type Form, inDialog } from '@/core/form/use-form'
import { MOST_REVIEW_PHOTOS } from '@/core/limits'
import { useAction } from '@/core/query/use-action'
import { pickPhotos } from './pick-photos'
import { uploadPhotos } from './review-requests'
import type { ReviewDraft } from './review-rules'

/** Adds photos to a review, and takes them out. */
export function useReviewPhotos(form: Form<ReviewDraft>) {
  const photos = form.values.images
  const upload = useAction(uploadPhotos, {
    reload: false,
    failed: { title: '上传失败', otherwise: '图片上传失败，请重试' },
    onDone: (urls) =>
      form.set({ images: [...form.latest().images, ...urls].slice(0, MOST_REVIEW_PHOTOS) }),
  })
  const lastUpload = useRef(Promise.resolve(true))

  async function addPhotos() {
    const room = MOST_REVIEW_PHOTOS - photos.length
    if (room <= 0) return inDialog(`最多上传${MOST_REVIEW_PHOTOS}张图片`)
    const picked = await pickPhotos(room)
    if (picked === 'denied') return inDialog('需要相册权限才能选择图片')
    if (picked.length > 0) lastUpload.current = upload.run(picked)
  }

  return {
    photos,
    isUploading: upload.isBusy,
    addPhotos,
    removePhoto: (url: string) => form.set({ images: photos.filter((one) => one !== url) }),
    /** Waits for the photos that are under way; false when those get lost. */
    arrived: async () => !upload.isBusy || lastUpload.current,
  }
}
