/** The split of one order, or the reversal of a refund, whose amounts are negative. */
export interface Clearing {
  id: number
  clearing_no: string
  order_id?: number
  order_no?: string
  settle_status: string
  total_cents: number
  hq_cents: number
  franchisee_cents: number
  /** The caregiver's share, with her travel subsidy. */
  caregiver_cents: number
  travel_cents: number
  /** What has been paid out of her share. */
  paid_cents: number
  /** In percent. */
  commission_rate?: number | null
  /** In fractions of 1. A directly run city has no franchisee. */
  profit_ratio?: Record<'hq' | 'franchisee' | 'caregiver', number | null> | null
  service_time?: string
  city_name?: string
  caregiver_name?: string
  remark?: string
  created_at: string
}

export interface ClearingList {
  list?: Clearing[]
  total?: number
  summary?: {
    settled_count: number
    withdrawn_count: number
    reversed_count: number
    /** Completed orders that have no split yet. */
    pending_count: number
    settled_total_cents?: number
    reversed_total_cents?: number
  }
}
