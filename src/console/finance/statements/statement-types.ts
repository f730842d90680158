import type { Settlement } from '../reports/report-types'

/** A page of statements, in yuan. The summary covers all pages. */
export interface StatementList {
  list?: Settlement[]
  total?: number
  summary?: { total_amount: number; caregiver_amount: number; platform_amount: number }
}

export interface FinanceSummary {
  settled_total: number
  /** What headquarters and the franchisees have got together. */
  platform_income: number
  caregiver_income: number
  pending_settle: number
  pending_withdraw: number
  paid_withdraw: number
  refund_total: number
  city_name?: string
}

export interface FinanceOverview {
  order_total: number
  order_completed: number
  order_refunded: number
  order_cancelled: number
  order_pending: number
  gmv: number
  avg_order_amount: number
  /** In percent. */
  refund_rate: number
  settle_count: number
}

export interface MedicalCarePayables {
  payable: number
  settled: number
  pending: number
}
