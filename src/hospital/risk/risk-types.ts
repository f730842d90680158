import type { Named } from '../shown'

export type RiskType =
  | 'no_prescription_attempt'
  | 'high_freq_suction'
  | 'nurse_overload'
  | 'service_timeout'
  | 'visit_missed'
  | 'visit_called_off'
  | 'rejection_rate'
  | 'family_complaint'

export interface MedicalRiskAlert extends Named {
  id: number
  type: RiskType
  level: 'high' | 'medium' | 'low'
  status: 'open' | 'handled' | 'ignored'
  medical_order_id?: number | null
  patient_id?: number | null
  /** Who has checked in to the visit. */
  nurse_name?: string
  triggered_at: string
  /** What it tells, beyond its type. */
  detail?: string
  handled_note?: string | null
  handled_by_name?: string | null
}

export interface MedicalRejectionStat {
  providerOrgId: number
  orgName?: string
  rejected: number
  total: number
  /** A fraction of 1. */
  rate: number
}

export type IncidentType =
  'choking' | 'tube_slippage' | 'skin_injury' | 'medication_error' | 'fall' | 'other'

export interface MedicalIncident extends Named {
  id: number
  type: IncidentType
  status: 'open' | 'reviewed' | 'closed'
  description: string
  patient_id?: number | null
  medical_order_id?: number | null
  reporter?: string
  occurred_at?: string
  created_at: string
  review_conclusion?: string
  rectification?: string
  version?: string
}
