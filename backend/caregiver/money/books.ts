import type { PayoutType } from '@/caregiver/work/earnings/earnings-records'
import { collection, type Db, type Row } from '../../core/store'

/** What an order has earned its caregiver. A refund adds a record with negative amounts. */
export interface SettlementRecord extends Row {
  caregiver_id: number
  /** None where the order itself is no longer kept. */
  order_id?: number
  order_no: string
  settle_status: 'settled' | 'reversed'
  total_cents: number
  caregiver_ratio: number
  /** With the travel subsidy. */
  caregiver_cents: number
  travel_cents: number
  created_at: string
}

/** It names its account as that was: the account may be unbound later. */
export interface WithdrawalRecord extends Row {
  caregiver_id: number
  amount_cents: number
  account_id: number
  account_type: PayoutType
  account_label: string
  account_no_masked: string
  idempotency_key: string
  /** An approved one is paid once it has `paid_at`. */
  status: 'pending' | 'pending_owner' | 'approved' | 'rejected' | 'failed'
  /** What has become of it since the request, and by whom. */
  moves: { to: WithdrawalRecord['status'] | 'paid'; at: string; by?: string }[]
  reject_reason?: string
  handled_at?: string
  paid_at?: string
  created_at: string
}

/** What staff have added or, with a negative amount, deducted. It is never changed. */
export interface AdjustmentRecord extends Row {
  caregiver_id: number
  amount_cents: number
  remark: string
  admin_name: string
  created_at: string
}

export const adjustments = collection<AdjustmentRecord>('balance_adjustments', ['caregiver_id'])
export const settlements = collection<SettlementRecord>('settlements', ['caregiver_id', 'order_id'])
export const withdrawals = collection<WithdrawalRecord>('withdrawals', ['caregiver_id'])

export const incomeOf = ({ caregiver_cents }: SettlementRecord) => caregiver_cents

/** Its amount is the caregiver's again. */
export const isReturned = ({ status }: WithdrawalRecord) =>
  status === 'rejected' || status === 'failed'

/** Its amount is frozen: still in her balance, but not to be spent. */
export const isInReview = ({ status }: WithdrawalRecord) => status.startsWith('pending')

const amountOf = ({ amount_cents }: { amount_cents: number }) => amount_cents

/** In cents. Always summed from the records, so that it cannot differ from them. */
export function balanceOf(db: Db, caregiver_id: number) {
  const income = db(settlements).sum(incomeOf, { caregiver_id })
  const adjusted = db(adjustments).sum(amountOf, { caregiver_id })
  const frozen = db(withdrawals).sum(amountOf, { caregiver_id }, isInReview)
  const approved = { caregiver_id, status: 'approved' } as const
  const withdrawn = db(withdrawals).sum(amountOf, approved)
  /** Deducted, but not yet with her. */
  const unpaid = db(withdrawals).sum(amountOf, approved, ({ paid_at }) => !paid_at)
  const balance = income + adjusted - withdrawn
  return { income, withdrawn, unpaid, frozen, balance, available: balance - frozen }
}
