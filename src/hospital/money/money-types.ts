/** One group of the statistics. Its rates are fractions of 1. */
export interface MedicalReportRow {
  key: string | number
  label?: string
  orderCount?: number
  completed?: number
  rejected?: number
  revenue?: number
  completionRate?: number
  rejectionRate?: number
}

/** An order that an earlier settlement holds, and of which the family was paid back something since. */
export interface PaidBack {
  order_no: string
  /** In yuan. */
  amount: number
  reason: string
}

/** An order as a settlement counts it. */
export interface SettledOrder {
  order_no: string
  /** In yuan; below 0 for what was paid back of an order that an earlier settlement holds. */
  amount: number
  /** What the platform takes of that, in percent. */
  rate: number
}

export interface MedicalSettlement {
  id: number
  provider_org_id?: number
  org_name?: string
  settlement_cycle?: string
  nurse_id?: number | null
  nurse_name?: string
  order_count: number
  /** Older records do not name them. */
  orders?: SettledOrder[]
  /** What families were paid back of orders that earlier records hold: the amounts are less by it. */
  refunded_amount?: number
  paid_back?: PaidBack[]
  payable_amount?: number | string
  platform_commission?: number | string
  status: string
}
