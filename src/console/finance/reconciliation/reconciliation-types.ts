/** What a caregiver has earned against what she was paid. Amounts are yuan. */
export interface CaregiverReconciliation {
  caregiver_id: number
  caregiver_name?: string
  caregiver_phone?: string
  settle_count: number
  should_receive: number
  paid: number
  /** A sum above 0 is still to be paid. */
  diff: number
  status: string
}

export type FlowSource = 'fulfill' | 'withdrawal' | 'refund' | 'reversal' | 'caregiver_fund'

/** One movement of money. */
export interface FundFlowRecord {
  /** Unique among the movements of its source. */
  id: number | string
  source: string
  /** In yuan; what goes out is negative. */
  amount: number
  flow_type: string
  remark?: string
  ref_no?: string
  created_at: string
}
