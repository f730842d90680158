import type { ElderRecord } from '@/domain/elders/elder-record'

/** The family that keeps an elder's record. */
export type Keeper = {
  user_id: number
  user_real_name?: string
  user_nickname?: string
  user_phone_masked?: string
}

type Conclusion = 'disability_level' | 'assessment_date' | 'assessment_expiry'

export type ElderRow = Keeper &
  Pick<ElderRecord, 'id' | 'name' | 'gender' | 'care_level' | 'id_card_masked' | Conclusion> & {
    age: number | null
    has_id_card: boolean
    created_at?: string
  }

export type HealthField =
  | ('care_level' | 'height_weight' | 'mobility' | 'toilet_care' | 'medical_history')
  | ('allergy_history' | 'medications' | 'care_taboos' | 'diet_notes' | 'special_care')

export type ElderArchive = ElderRow &
  Pick<ElderRecord, HealthField | 'barrier_free' | 'emergency_contact'> & {
    can_view_full_id_card: boolean
    /** The whole number, for those who may see it. */
    id_card_no?: string | null
    user_phone?: string
    order_count: number
    done_count: number
    /** Of the conclusion, the one thing that staff write. */
    version?: string
  }

/** What a conclusion's form saves; "" and null clear a field. */
export type ConclusionBody = {
  disabilityLevel: number | null
  assessmentDate: string
  assessmentExpiry: string
}
