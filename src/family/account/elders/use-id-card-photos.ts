import { useState } from 'react'
import { useAction } from '@/core/query/use-action'
import { useNewest } from '@/core/use-newest'
import {
  describeMediaError,
  type MediaCaptureFile,
  uploadMediaCapture,
} from '@/device/upload/media-upload'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { isValidIdCardNo } from '@/domain/id-card/id-card-number'
import {
  describeOcrError,
  getOcrErrorCode,
  type IdCardOcrResult,
  isRetryableOcrError,
  parseOcrFront,
} from '@/identity/id-card/id-card-ocr'
import { type IdCardSide, recogniseIdCard } from './id-card-requests'
import type { ElderFormState } from './use-elder-form'

type Photo = {
  uri?: string
  /** The name of a new one in the storage; "" for the stored one and while it is under way. */
  key: string
  url: string
}

export type Recognition = {
  state: 'idle' | 'identifying' | 'partial' | 'failed' | 'not_configured'
  message: string
  /** How many fields were filled since the sheet was opened. */
  count: number
  code?: string
  last?: { side: IdCardSide; key: string }
}

const UNREADABLE = '本次影像未能识别，请手动填写或重新拍摄'
const NOT_CONFIGURED = 'OCR_NOT_CONFIGURED'

const storedPhoto = (url: string | null | undefined): Photo | null =>
  url ? { key: '', url } : null

/** The photos of an elder's ID card, and what is read from them into the form. */
export function useIdCardPhotos(
  elder: ElderRecord | undefined,
  form: Pick<ElderFormState, 'change' | 'fill'>,
  /** Leads the user to the fields when nothing will fill them. */
  onManual: () => void,
) {
  const [stored] = useState({
    front: storedPhoto(elder?.id_card_front_url),
    back: storedPhoto(elder?.id_card_back_url),
  })
  const [photos, setPhotos] = useState(stored)
  const [recognition, setRecognition] = useState<Recognition>({
    state: 'idle',
    message: '',
    count: 0,
  })
  // What is read from a photo that is no longer there belongs to nobody.
  const newest = { front: useNewest(), back: useNewest() }

  const show = (side: IdCardSide, photo: Photo | null) =>
    setPhotos((old) => ({ ...old, [side]: photo }))

  const beginPhoto = (side: IdCardSide) => {
    // Nor may the one before be read again.
    setRecognition((old) => (old.last?.side === side ? settled(old) : old))
    return newest[side].begin()
  }

  const clearFields = (side: IdCardSide) => {
    if (side === 'front') form.change({ name: '', gender: '', age: '', idCardNo: '' })
  }

  const remove = (side: IdCardSide) => {
    beginPhoto(side)
    show(side, null)
    clearFields(side)
  }

  const recognise = async (side: IdCardSide, key: string) => {
    const isCurrent = newest[side].watch()
    const end = (outcome: Partial<Recognition>, written = 0) =>
      setRecognition((old) => ({ ...old, ...outcome, count: old.count + written }))
    end({ state: 'identifying', message: '', code: undefined, last: { side, key } })
    try {
      const answer = await recogniseIdCard(side, key)
      if (!isCurrent()) return
      const written = side === 'front' ? fillFrom(answer) : 0
      if (written > 0) return end({ state: 'partial', code: answer.code }, written)
      // The form takes nothing from the emblem: that it could be read is good news enough.
      if (side === 'back' && answer.ok !== false) return setRecognition(settled)
      const { code, message } = answer.ok === false ? answer : {}
      if (code === NOT_CONFIGURED) {
        end({ state: 'not_configured', code, message: message || '证件自动识别未配置，请手动填写' })
      } else {
        end({ state: 'failed', code, message: message || UNREADABLE })
      }
      if (!isRetryableOcrError(code)) onManual()
    } catch (error) {
      if (!isCurrent()) return
      const code = getOcrErrorCode(error)
      const state = code === NOT_CONFIGURED ? 'not_configured' : 'failed'
      end({ state, code, message: describeOcrError(error) })
      if (!isRetryableOcrError(code)) onManual()
    }
  }

  const fillFrom = (answer: IdCardOcrResult) => {
    const { name = '', gender = '', address = '', age, idNumber } = parseOcrFront(answer)
    return (
      form.fill({ name, gender, address }, 'ocr') +
      form.fill({ age: String(age ?? '') }, 'derived') +
      // The number comes last: what can be read from it fills what is still empty.
      form.fill({ idCardNo: isValidIdCardNo(idNumber) ? (idNumber ?? '') : '' }, 'ocr')
    )
  }

  const uploads = { front: useUpload(), back: useUpload() }
  const upload = (side: IdCardSide, file: MediaCaptureFile) => {
    if (uploads[side].isBusy) return
    const before = photos[side]
    const isCurrent = beginPhoto(side)
    show(side, { uri: file.uri, key: '', url: file.uri })
    void uploads[side].run({
      file,
      isCurrent,
      onStored({ key, url }) {
        if (before) clearFields(side)
        show(side, { uri: file.uri, key, url })
        void recognise(side, key)
      },
      onFailed: () => show(side, before),
    })
  }

  /** What saving has to say of a side: nothing when its photo is as it was. */
  const keyOf = (side: IdCardSide) =>
    photos[side] ? photos[side].key || undefined : stored[side] ? '' : undefined

  return {
    photos,
    uploading: { front: uploads.front.isBusy, back: uploads.back.isBusy },
    recognition,
    isChanged: photos !== stored,
    upload,
    remove,
    retry: () => {
      if (recognition.last) void recognise(recognition.last.side, recognition.last.key)
    },
    keys: () => ({ idCardFrontKey: keyOf('front'), idCardBackKey: keyOf('back') }),
  }
}

type Upload = {
  file: MediaCaptureFile
  isCurrent: () => boolean
  onStored: (photo: Photo) => void
  onFailed: () => void
}

/** One for each side: both may be under way at once. */
function useUpload() {
  return useAction(({ file }: Upload) => uploadMediaCapture(file), {
    reload: false,
    onDone({ key, url }, { isCurrent, onStored }) {
      if (isCurrent()) onStored({ key: key ?? '', url: url ?? '' })
    },
    failed(error, { isCurrent, onFailed }) {
      if (!isCurrent()) return
      onFailed()
      return { title: '上传失败', text: describeMediaError(error) }
    },
  })
}

/** How things stand without the last recognition. */
const settled = (old: Recognition): Recognition => ({
  ...old,
  state: old.count > 0 ? 'partial' : 'idle',
})
