export type BusinessType = 'housekeeping' | 'maternity' | 'repair_move'

/** What a family has told once for all its orders of one kind. */
export interface BusinessProfile {
  id: number
  address_id?: number | null
  province?: string | null
  city?: string | null
  district?: string | null
  /** The address; empty when none is linked. */
  detail?: string
  created_at?: string
  /** The answers, by the keys of the kind's form. */
  payload?: Record<string, unknown> | null
}
