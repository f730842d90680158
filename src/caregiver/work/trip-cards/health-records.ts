import { fmtDate } from '@/core/format/format'
import { isExpiryExpired } from '@/domain/assessments/disability'
import { maskIdCardNo } from '@/domain/id-card/id-card-number'
import type { CaregiverOrder, OrderElder } from '../caregiver-order'

type Elder = NonNullable<CaregiverOrder['elder']>

export interface HealthRecord {
  /** Missing when nothing says who the elder is. */
  headline?: { name: string; age?: number; level?: number | null; idCard?: string }
  rows: { label: string; value: string; isExpired?: boolean }[]
}

/** One record for each elder of the order of whom anything is known. */
export function healthRecords({
  elders_snapshot,
  elder,
  elder_age,
}: CaregiverOrder): HealthRecord[] {
  if (elders_snapshot?.length) return elders_snapshot.map(snapshotRecord)
  if (!elder) return []
  const rows = rowsOf(elder)
  if (!elder.name && !elder.id_card_no && rows.length === 0) return []
  const headline = {
    name: elder.name || '未命名',
    age: elder_age ?? elder.age,
    level: elder.disability_level,
    idCard: maskIdCardNo(elder.id_card_no),
  }
  return [{ headline, rows }]
}

function snapshotRecord(entry: OrderElder): HealthRecord {
  const { elder_name: name, elder_age: age, elder_id_card_masked: idCard } = entry
  const level = entry.elder_disability_level
  return {
    headline:
      name || age || idCard ? { name: name || '档案待完善', age, level, idCard } : undefined,
    rows: rowsOf({
      care_level: entry.elder_care_level,
      gender: entry.elder_gender,
      medical_history: entry.elder_medical_history,
      allergy_history: entry.elder_allergy_history,
      care_taboos: entry.elder_care_taboos,
      mobility: entry.elder_mobility,
      diet_notes: entry.elder_diet_notes,
      emergency_contact: entry.elder_emergency_contact,
      disability_level: level,
      assessment_date: entry.elder_assessment_date,
      assessment_expiry: entry.elder_assessment_expiry,
    }),
  }
}

function rowsOf(elder: Elder): HealthRecord['rows'] {
  const { name, phone, relation } = elder.emergency_contact ?? {}
  const rows = Object.entries({
    护理等级: elder.care_level,
    性别: elder.gender,
    病史: elder.medical_history,
    过敏史: elder.allergy_history,
    照护禁忌: elder.care_taboos,
    用药情况: elder.medications,
    移动能力: elder.mobility,
    特殊照护: elder.special_care,
    饮食备注: elder.diet_notes,
    紧急联系人: [name, phone, relation].filter(Boolean).join(' · '),
  }).flatMap(([label, value]) => (value ? [{ label, value }] : []))
  return elder.disability_level == null ? rows : [...rows, assessment(elder)]
}

function assessment({ assessment_date: date, assessment_expiry: expiry }: Elder) {
  const isExpired = isExpiryExpired(expiry)
  const value = [
    date ? fmtDate(date) : '待完善',
    expiry ? ` · 有效期至 ${fmtDate(expiry)}` : '',
    isExpired ? '（已过期）' : '',
  ].join('')
  return { label: '评估结论', value, isExpired }
}
