import type { ElderRecord } from '@/domain/elders/elder-record'
import { isValidIdCardNo } from '@/domain/id-card/id-card-number'
import { type IdCardOcrResult, parseOcrFront, UNREADABLE } from '@/identity/id-card/id-card-ocr'
import type { IdCardSide } from '@/identity/id-card/id-card-requests'
import { useIdCardPhotos } from '@/identity/id-card/use-id-card-photos'
import type { ElderFormState } from './use-elder-form'

const storedPhoto = (url: string | null | undefined) => (url ? { key: '', url } : null)

/** The photos of an elder's ID card, and what is read from them into the form. */
export function useElderPhotos(
  elder: ElderRecord | undefined,
  form: Pick<ElderFormState, 'change' | 'fill'>,
  onManual: () => void,
) {
  const fillFrom = (answer: IdCardOcrResult) => {
    const { name = '', gender = '', address = '', age, idNumber } = parseOcrFront(answer)
    return (
      form.fill({ name, gender, address }, 'ocr') +
      form.fill({ age: String(age ?? '') }, 'derived') +
      // The number comes last: what can be read from it fills what is still empty.
      form.fill({ idCardNo: isValidIdCardNo(idNumber) ? (idNumber ?? '') : '' }, 'ocr')
    )
  }

  const card = useIdCardPhotos({
    role: 'family',
    stored: {
      front: storedPhoto(elder?.id_card_front_url),
      back: storedPhoto(elder?.id_card_back_url),
    },
    onManual,
    clearFields(side, hadPhoto) {
      if (side === 'front' && hadPhoto) form.change({ name: '', gender: '', age: '', idCardNo: '' })
    },
    take(answer, side) {
      const count = side === 'front' ? fillFrom(answer) : 0
      if (count > 0) return { state: 'partial', message: '', code: answer.code, count }
      // The form takes nothing from the emblem: that it could be read is good news enough.
      if (side === 'back' && answer.ok !== false) return undefined
      const { code, message } = answer.ok === false ? answer : {}
      return code === 'OCR_NOT_CONFIGURED'
        ? { state: 'not_configured', code, count, message: message || NOT_CONFIGURED }
        : { state: 'failed', code, count, message: message || UNREADABLE }
    },
  })

  /** What saving has to say of one side of the card: nothing when its photo is as it was. */
  const keyOf = (side: IdCardSide) =>
    card.photos[side] ? card.photos[side].key || undefined : card.stored[side] ? '' : undefined

  return { ...card, keys: () => ({ idCardFrontKey: keyOf('front'), idCardBackKey: keyOf('back') }) }
}

const NOT_CONFIGURED = '证件自动识别未配置，请手动填写'
