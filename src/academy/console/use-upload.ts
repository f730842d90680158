import { type Failed, useAction } from '@/core/query/use-action'
import type { MediaCaptureFile, UploadedMedia } from '@/device/upload/media-upload'
import { pickLocalFiles } from '@/device/upload/pick-local-files'
import { uploadLocal } from '@/device/upload/relay-upload'

const FILTERS = { image: 'image/*', video: 'video/*', pdf: 'application/pdf' }

/** One slot of a form for a file: `pick` lets the user choose one, and uploads it. */
export function useUpload(onDone: (file: UploadedMedia) => void, failed: Failed = '上传失败') {
  const send = useAction(
    ({ uri, fileName, mimeType }: MediaCaptureFile) =>
      uploadLocal(uri, fileName || 'file', mimeType),
    { reload: false, failed, onDone },
  )
  async function pick(kind: keyof typeof FILTERS) {
    const [file] = await pickLocalFiles(FILTERS[kind])
    if (file) await send.run({ ...file, mimeType: file.mimeType || FILTERS[kind] })
  }
  return { pick, isBusy: send.isBusy }
}
