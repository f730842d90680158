import { useState } from 'react'
import type { AppRole } from '@/core/logins/saved-logins'
import { useAction } from '@/core/query/use-action'
import { useNewest } from '@/core/use-newest'
import {
  describeMediaError,
  type MediaCaptureFile,
  uploadMediaCapture,
} from '@/device/upload/media-upload'
import {
  describeOcrError,
  getOcrErrorCode,
  type IdCardOcrResult,
  isRetryableOcrError,
} from './id-card-ocr'
import { type IdCardSide, recogniseIdCard } from './id-card-requests'

export type IdCardPhoto = {
  uri?: string
  /**
   * The photo's name in the storage; "" while it is under way, and where only its address is known.
   */
  key: string
  url: string
}

export type Recognition = {
  state: 'idle' | 'identifying' | 'partial' | 'failed' | 'not_configured'
  message: string
  /** How many fields were filled since the form was opened. */
  count: number
  code?: string
  last?: { side: IdCardSide; key: string }
}

/** What one answer came to. Its `count` is added to that of the form. */
export type Reading = Omit<Recognition, 'last'>

export type PhotoOptions = {
  role: AppRole
  /** The photos that the form opens with. */
  stored?: Partial<Record<IdCardSide, IdCardPhoto | null>>
  /** Called when a side's photo has gone, or a new one has arrived. */
  clearFields: (side: IdCardSide, hadPhoto: boolean) => void
  /** Fills the form from an answer. Gives nothing when there is nothing to tell. */
  take: (answer: IdCardOcrResult, side: IdCardSide) => Reading | undefined
  /** Leads the user to the fields when nothing will fill them. */
  onManual: () => void
  /** Called when a recognition has failed as a request. */
  onUnread?: (text: string) => void
  /** Whether a failed upload is told in a toast instead of a dialog. */
  uploadToast?: boolean
}

/** Holds the two photos of an ID card, and their recognition. */
export function useIdCardPhotos(options: PhotoOptions) {
  const { role, clearFields, take, onManual, onUnread, uploadToast } = options
  const [stored] = useState({
    front: options.stored?.front ?? null,
    back: options.stored?.back ?? null,
  })
  const [photos, setPhotos] = useState(stored)
  const [recognition, setRecognition] = useState<Recognition>({
    state: 'idle',
    message: '',
    count: 0,
  })
  // What is read from a photo that is no longer there belongs to nobody.
  const newest = { front: useNewest(), back: useNewest() }

  const show = (side: IdCardSide, photo: IdCardPhoto | null) =>
    setPhotos((old) => ({ ...old, [side]: photo }))

  const beginPhoto = (side: IdCardSide) => {
    // A new photo ends the reading of the one before.
    setRecognition((old) => (old.last?.side === side ? settled(old) : old))
    return newest[side].begin()
  }

  const recognise = async (side: IdCardSide, key: string) => {
    const isCurrent = newest[side].watch()
    const last = { side, key }
    setRecognition(({ count }) => ({ state: 'identifying', message: '', count, last }))
    const reading = await recogniseIdCard(role, side, key).then(
      (answer) => (isCurrent() ? take(answer, side) : undefined),
      failedReading,
    )
    if (!isCurrent()) return
    if (!reading) return setRecognition(settled)
    setRecognition((old) => ({ ...reading, last, count: old.count + reading.count }))
    if ('isUnread' in reading) onUnread?.(reading.message)
    if (reading.count === 0 && !isRetryableOcrError(reading.code)) onManual()
  }

  const uploads = { front: useUpload(uploadToast), back: useUpload(uploadToast) }
  /** Uploads a photo. It ends with the upload: nobody waits for the recognition. */
  const upload = async (side: IdCardSide, file: MediaCaptureFile) => {
    if (uploads[side].isBusy) return
    const before = photos[side]
    const isCurrent = beginPhoto(side)
    show(side, { uri: file.uri, key: '', url: file.uri })
    await uploads[side].run({
      file,
      isCurrent,
      onStored({ key, url }) {
        clearFields(side, before !== null)
        show(side, { uri: file.uri, key, url })
        void recognise(side, key)
      },
      onFailed: () => show(side, before),
    })
  }

  return {
    photos,
    stored,
    uploading: { front: uploads.front.isBusy, back: uploads.back.isBusy },
    recognition,
    isChanged: photos !== stored,
    upload,
    remove(side: IdCardSide) {
      beginPhoto(side)
      show(side, null)
      clearFields(side, true)
    },
    retry() {
      if (recognition.last) void recognise(recognition.last.side, recognition.last.key)
    },
  }
}

function failedReading(error: unknown): Reading & { isUnread: true } {
  const code = getOcrErrorCode(error)
  const state = code === 'OCR_NOT_CONFIGURED' ? 'not_configured' : 'failed'
  return { state, code, message: describeOcrError(error), count: 0, isUnread: true }
}

type Upload = {
  file: MediaCaptureFile
  isCurrent: () => boolean
  onStored: (photo: IdCardPhoto) => void
  onFailed: () => void
}

/** Uploads the photos of one side. Each has its own: both may be under way at once. */
function useUpload(toast = false) {
  return useAction(({ file }: Upload) => uploadMediaCapture(file), {
    reload: false,
    onDone({ key, url }, { isCurrent, onStored }) {
      if (isCurrent()) onStored({ key: key ?? '', url: url ?? '' })
    },
    failed(error, { isCurrent, onFailed }) {
      if (!isCurrent()) return
      onFailed()
      return { title: '上传失败', text: describeMediaError(error), toast }
    },
  })
}

/** Gives how things stand without the last recognition. */
const settled = ({ count }: Recognition): Recognition => ({
  state: count > 0 ? 'partial' : 'idle',
  message: '',
  count,
})
