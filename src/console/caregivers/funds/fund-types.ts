// Amounts are in yuan.

export interface CaregiverFundRecord {
  id: number | string
  record_type: string
  /** The sign tells the direction; the kind does not. */
  amount: number
  balance_after: number
  /** What the system has booked names nobody. */
  admin_name?: string
  remark?: string
  created_at: string
}

export interface FundWithdrawal {
  id: number
  amount: number
  /** What of it her balance does not cover any more: later income makes it up. */
  missing?: number
  status: string
  reject_reason?: string
  created_at: string
}

export interface CaregiverSettlementReview {
  id: number
  conclusion: string
  period_type: string
  period_value?: string
  order_count: number
  settle_amount: number
  admin_name?: string
  reason?: string
  created_at: string
}
