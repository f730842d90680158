import { maskIdCardNo } from '@/domain/id-card/id-card-number'

export type EmergencyContact = { name?: string; phone?: string; relation?: string }

/** What a family keeps of one elder in its care, as the server answers it. */
export type ElderRecord = {
  id: number
  version?: string
  name: string
  gender: string
  age: number
  /** Where the elder lives, as free text: no order takes it. */
  address: string
  /** The family's addresses at which the elder lives, as far as that is known. */
  home_ids?: number[]
  /** The ID number, masked for families; empty while none is registered. */
  id_card_no: string | null
  id_card_masked: string | null
  id_card_front_url: string | null
  id_card_back_url: string | null
  /** Height and weight in one text: "170cm/65kg". */
  height_weight: string
  medical_history: string
  allergy_history: string
  medications: string
  care_level: string
  mobility: string
  diet_notes: string
  toilet_care: string
  care_taboos: string
  special_care: string
  barrier_free: string[]
  /** The person to call. Older records hold it as JSON, or as plain text. */
  emergency_contact: EmergencyContact | string | null
  /** The level by the last formal assessment, which also gives the two dates. */
  disability_level: number | null
  assessment_date: string | null
  assessment_expiry: string | null
}

/** The fields that count for how complete a record is, beside name, gender and age. */
const ELDER_COMPLETENESS_FIELDS = [
  ['care_level', '护理等级'],
  ['mobility', '移动能力'],
  ['medical_history', '既往病史'],
  ['allergy_history', '过敏史'],
  ['medications', '用药情况'],
  ['diet_notes', '饮食情况'],
  ['toilet_care', '如厕情况'],
  ['height_weight', '身高体重'],
  ['emergency_contact', '紧急联系人'],
  ['id_card_no', '身份证号'],
  ['care_taboos', '照护禁忌'],
  ['special_care', '特殊照护'],
  ['barrier_free', '无障碍'],
] as const satisfies [keyof ElderRecord, string][]

const ALWAYS_FILLED = 3

export function elderCompleteness(elder: Partial<ElderRecord>) {
  const missing = ELDER_COMPLETENESS_FIELDS.filter(([key]) => !elderFieldValue(elder, key)).map(
    ([, label]) => label,
  )
  const total = ALWAYS_FILLED + ELDER_COMPLETENESS_FIELDS.length
  const filled = total - missing.length
  const open = `${missing.slice(0, 3).join('、')}${missing.length > 3 ? ' 等' : ''}`
  return {
    isComplete: missing.length === 0,
    text:
      missing.length === 0
        ? `已完善 ${filled}/${total} 项`
        : `已填 ${filled}/${total} 项 · 待补充：${open}`,
  }
}

/** Gives a field as people read it; "" for nothing. */
export function elderFieldValue(elder: Partial<ElderRecord>, key: keyof ElderRecord): string {
  const value = elder[key]
  if (value === null || value === undefined) return ''
  if (key === 'emergency_contact') {
    const contact = emergencyContactOf(value as ElderRecord['emergency_contact'])
    return typeof contact === 'string'
      ? contact
      : [contact.name, contact.phone].filter(Boolean).join(' ')
  }
  if (Array.isArray(value)) return value.map(String).join('、')
  return key === 'id_card_no' ? maskIdCardNo(value) : String(value)
}

/** Gives the contact, or the text of one that was written down as plain text. */
export function emergencyContactOf(
  value: ElderRecord['emergency_contact'] | undefined,
): EmergencyContact | string {
  if (typeof value !== 'string') return value ?? {}
  try {
    const parsed: unknown = JSON.parse(value)
    if (typeof parsed === 'object' && parsed !== null) return parsed
  } catch {
    // Plain text, then.
  }
  return value
}
