/** In yuan; older answers write some as text. */
type Amount = number | string | null

export interface CaregiverEarnings {
  /** What can be withdrawn: the balance less what is frozen. */
  available?: Amount
  balance?: Amount
  frozen?: Amount
  totalWithdrawn?: Amount
  /** Withdrawn or not, with what staff have added or deducted. */
  totalIncome?: Amount
  /** How many orders were completed. */
  serviceCount?: number | string
  settlements?: Settlement[]
  adjustments?: Adjustment[]
  withdrawals?: Withdrawal[]
}

/** What one order has earned, or what a refund has taken back. */
export interface Settlement {
  id: number
  order_no?: string
  /** The names of its services, and of its first elder if it has one. */
  service_name?: string
  elder_name?: string
  /** Her income with the travel subsidy; negative for a reversal. */
  caregiver_amount?: Amount
  travel_fee?: Amount
  order_total?: Amount
  /** A fraction of 1, as it was for this order. */
  caregiver_ratio?: number | string | null
  created_at?: string
  /** Of a reversal: why the family was paid back, and the day of the visit. */
  refund?: {
    reason: string
    service_date?: string
    /** Where she can object, after a complaint. */
    ticket_id?: number
  }
}

/** What staff have added to her balance or, below 0, deducted, and why. */
export interface Adjustment {
  id: number
  amount: number
  remark: string
  created_at: string
}

export interface Withdrawal {
  id: number
  amount?: Amount
  account_id?: number
  account_type?: string
  account_label?: string
  account_no_masked?: string
  status: string
  paid_at?: string | null
  /** Why the withdrawal was rejected, or why its payout has failed. */
  reject_reason?: string
  payout_failed_reason?: string
  created_at?: string
}

/** When a withdrawal may be asked for. */
export interface WithdrawRule {
  mode: 'anytime' | 'weekly' | 'monthly_days'
  /** Weekdays from 1 for Monday, or days of the month up to 28. */
  days: number[]
  canWithdrawToday: boolean
  nextAvailableDate: string | null
}

export type PayoutType = 'alipay' | 'wechat' | 'bank_card'

export interface PayoutAccount {
  id: number
  type: PayoutType
  label: string
  /** Masked. */
  account_no: string
  bank_name?: string
  is_default: boolean
}
