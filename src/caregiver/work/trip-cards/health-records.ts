import { type HealthRow, healthRows } from '@/domain/elders/served-elder'
import { maskIdCardNo } from '@/domain/id-card/id-card-number'
import type { CaregiverOrder, OrderElder } from '../caregiver-order'

export interface HealthRecord {
  /** Missing when nothing says who the elder is. */
  headline?: { name: string; age?: number; level?: number | null; idCard?: string }
  rows: HealthRow[]
}

/** One record for each elder of the order of whom anything is known. */
export function healthRecords({
  elders_snapshot,
  elder,
  elder_age,
}: CaregiverOrder): HealthRecord[] {
  if (elders_snapshot?.length) return elders_snapshot.map(snapshotRecord)
  if (!elder) return []
  const rows = healthRows(elder)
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
    rows: healthRows({
      care_level: entry.elder_care_level,
      gender: entry.elder_gender,
      medical_history: entry.elder_medical_history,
      allergy_history: entry.elder_allergy_history,
      care_taboos: entry.elder_care_taboos,
      medications: entry.elder_medications,
      mobility: entry.elder_mobility,
      special_care: entry.elder_special_care,
      diet_notes: entry.elder_diet_notes,
      emergency_contact: entry.elder_emergency_contact,
      disability_level: level,
      assessment_date: entry.elder_assessment_date,
      assessment_expiry: entry.elder_assessment_expiry,
    }),
  }
}
