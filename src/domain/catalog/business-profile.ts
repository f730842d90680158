export type BusinessType = 'housekeeping' | 'maternity' | 'repair_move'

export const HOUSE_TYPES = {
  apartment: '公寓',
  townhouse: '洋房',
  villa: '别墅',
  self_built: '自建房',
}

/** When a family likes to be served. */
export const TIMES_OF_DAY = {
  morning: '上午',
  noon: '中午',
  afternoon: '下午',
  evening: '晚上',
  flexible: '随时',
}

/** What a family has told once for all its orders of one kind. */
export interface BusinessProfile {
  id: number
  /** Names what a save replaces. */
  version?: string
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
