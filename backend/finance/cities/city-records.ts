import type { Source } from '@/console/finance/ledger/ledger-types'
import { collection, type Row } from '../../core/store'

/** Profit that is drawn into a collection account. It names that account as it was then. */
export interface ProfitWithdrawal extends Row {
  /** Whose profit it is; none for what headquarters draws of the whole country. */
  city_id?: number
  /** See `regions/hand-over.ts`. */
  former_id?: number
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
  'status',
])

export interface PeriodRecord extends Row {
  city_id: number
  /** See `regions/hand-over.ts`. */
  former_id?: number
  /** The month, as "YYYY-MM". */
  period: string
  status: 'pending' | 'confirmed' | 'paid' | 'voided'
  /** 0 until it is paid. */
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

export const periodSettlements = collection<PeriodRecord>('franchise_ledger_settlements', [
  'city_id',
])

/** Posted by hand. It counts in its group, and moves no share. */
export interface EntryRecord extends Row {
  city_id: number
  /** See `regions/hand-over.ts`. */
  former_id?: number
  source_type: Source
  /** Negative for money out. */
  amount_cents: number
  status: 'posted' | 'voided'
  occur_date: string
  operator_name: string
  remark: string
  idempotency_key?: string
  void_reason?: string
}

export const ledgerEntries = collection<EntryRecord>('franchise_ledger_entries', ['city_id'])
