import { collection, type Db, type Row } from '../../core/store'
import { isInReview, withdrawals } from './withdrawal-record'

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

export const incomeOf = ({ caregiver_cents }: SettlementRecord) => caregiver_cents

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
