type Texts<Name extends string> = Partial<Record<Name, string | null>>

type OcrKey = 'birthDate' | 'gender' | 'nationality' | 'authority' | 'validPeriod'

export type IdCardRecord = Texts<'birth_date' | 'gender' | 'nationality' | 'authority'> &
  Texts<'valid_period' | 'valid_from' | 'valid_until' | 'address_masked'> & {
    can_view_full_address?: boolean
    /** Tells whether a field was read from the card, or follows from its number. */
    ocr_fields?: Partial<Record<OcrKey, 'ocr' | 'computed'>>
  }

function ocrSourceLabel(ocrFields: IdCardRecord['ocr_fields'], key: OcrKey) {
  const source = ocrFields?.[key]
  return source === 'ocr' ? '自动识别' : source === 'computed' ? '由证件号自动计算' : ''
}

/** What an ID card says, for `Facts`. */
export function cardFacts(card?: IdCardRecord) {
  const { valid_period, valid_from, valid_until } = card ?? {}
  const span = (valid_from || valid_until) && `${valid_from ?? ''}~${valid_until || '长期'}`
  const fact = (label: string, value: string | null | undefined, key: OcrKey) => {
    const source = ocrSourceLabel(card?.ocr_fields, key)
    return { label, value: `${value || '-'}${source && `（${source}）`}`, wide: source !== '' }
  }
  return [
    fact('出生日期', card?.birth_date, 'birthDate'),
    fact('性别', card?.gender, 'gender'),
    fact('民族', card?.nationality, 'nationality'),
    fact('签发机关', card?.authority, 'authority'),
    fact('证件有效期', valid_period || span, 'validPeriod'),
  ]
}
