import type { Source } from '@/console/finance/ledger/ledger-types'
import type { Owner } from '../../core/orgs'
import { collection, type Row } from '../../core/store'

/** Profit that is drawn into a collection account. It names that account as it was then. */
export interface ProfitWithdrawal extends Row, Owner {
  owner_id: number
  owner_username?: string
  account_id: number
  account_type: string
  account_label: string
  account_no?: string
  amount_cents: number
  status: 'pending' | 'approved' | 'rejected'
  handled_at?: string
  created_at: string
}

export const profitWithdrawals = collection<ProfitWithdrawal>('franchisee_withdrawals', [
  'city_id',
  'operator_id',
  'status',
])

export interface PeriodRecord extends Row, Owner {
  city_id: number
  /** The month, as "YYYY-MM". */
  period: string
  status: 'pending' | 'confirmed' | 'paid' | 'voided'
  /** What it pays, from its confirmation on: 0 before. */
  amount_cents: number
  generated_by_name?: string
  generated_at?: string
  confirmed_by_name?: string
  confirmed_at?: string
  paid_by_name?: string
  paid_at?: string
  proof_no?: string
  void_reason?: string
}

/** Whether money has to be transferred for it: a month that pays nothing waits for nobody. */
export const awaitsTransfer = ({ status, amount_cents }: Readonly<PeriodRecord>) =>
  status === 'confirmed' && amount_cents > 0

export const periodSettlements = collection<PeriodRecord>('franchise_ledger_settlements', [
  'city_id',
  'operator_id',
])

/** Posted by hand. It counts in its group, and with `isOwed` in its operator's account. */
export interface EntryRecord extends Row, Owner {
  city_id: number
  source_type: Source
  /** Negative for what is taken from the city. */
  amount_cents: number
  /**
   * Whether it changes what its operator is owed, decided when it is posted. Otherwise it is a note. No
   * city books itself more money, and where headquarters runs the city nobody is owed anything.
   */
  isOwed: boolean
  /**
   * Whether it books money that headquarters and a company have sent each other: only their account tells
   * how much that was. All else counts as earned, and so do older entries.
   */
  isTransfer?: boolean
  status: 'posted' | 'voided'
  occur_date: string
  operator_name: string
  /** Only headquarters takes it back. */
  is_hqs?: boolean
  remark: string
  idempotency_key?: string
  void_reason?: string
  created_at: string
  voided_at?: string
}

export const ledgerEntries = collection<EntryRecord>('franchise_ledger_entries', [
  'city_id',
  'operator_id',
])
