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
  status: 'pending' | 'approved' | 'rejected' | 'failed'
  reject_reason?: string
  handled_at?: string
  paid_at?: string
  created_at: string
}

export const settlements = collection<SettlementRecord>('settlements', ['caregiver_id', 'order_id'])
export const withdrawals = collection<WithdrawalRecord>('withdrawals', ['caregiver_id'])

export const incomeOf = ({ caregiver_cents }: SettlementRecord) => caregiver_cents

/** Its amount is the caregiver's again. */
export const isReturned = ({ status }: WithdrawalRecord) =>
  status === 'rejected' || status === 'failed'

/** In cents. Always summed from the records, so that it cannot differ from them. */
export function balanceOf(db: Db, caregiver_id: number) {
  const income = db(settlements).sum(incomeOf, { caregiver_id })
  let [withdrawn, frozen] = [0, 0]
  for (const withdrawal of db(withdrawals).list({ caregiver_id })) {
    if (withdrawal.paid_at) withdrawn += withdrawal.amount_cents
    else if (!isReturned(withdrawal)) frozen += withdrawal.amount_cents
  }
  const balance = income - withdrawn
  return { income, withdrawn, frozen, balance, available: balance - frozen }
}
