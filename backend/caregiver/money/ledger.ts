import type { CaregiverFundRecord } from '@/console/caregivers/funds/fund-types'
import { moneyText, yuan } from '../../core/money'
import type { Db } from '../../core/store'
import { adjustments, settlements } from './books'
import { type WithdrawalRecord, withdrawals } from './withdrawal-record'

type Entry = Omit<CaregiverFundRecord, 'amount' | 'balance_after'> & { cents: number }

/** Her books as one list, the newest first. It ends with what `balanceOf` sums. */
export function ledgerOf(db: Db, caregiver_id: number): CaregiverFundRecord[] {
  const entries: Entry[] = [
    ...db(settlements)
      .list({ caregiver_id })
      .map((one) => ({
        id: `order-${one.id}`,
        record_type: 'order_income',
        cents: one.caregiver_cents,
        remark: `订单 ${one.order_no}${one.settle_status === 'reversed' ? ' 退款冲正' : ''}`,
        created_at: one.created_at,
      })),
    ...db(adjustments)
      .list({ caregiver_id })
      .map(({ id, amount_cents, admin_name, remark, created_at }) => ({
        id: `manual-${id}`,
        record_type: amount_cents > 0 ? 'manual_add' : 'manual_deduct',
        cents: amount_cents,
        admin_name,
        remark,
        created_at,
      })),
    ...db(withdrawals).list({ caregiver_id }).flatMap(entriesOf),
  ]
  let balance = 0
  return entries
    .sort((a, b) => a.created_at.localeCompare(b.created_at))
    .map(({ cents, ...entry }) => {
      balance += cents
      return { ...entry, amount: yuan(cents), balance_after: yuan(balance) }
    })
    .reverse()
}

/** A request only freezes its amount: the approval deducts it, and a failed payout gives it back. */
function entriesOf({ id, amount_cents, created_at, moves, reject_reason }: WithdrawalRecord) {
  const amount = moneyText(amount_cents)
  const why = reject_reason ? `：${reject_reason}` : ''
  const byStatus: Record<string, [type: string, cents: number, remark: string]> = {
    pending: ['withdraw_apply', 0, `提现 ${amount}，审核期间冻结`],
    approved: ['withdraw_approved', -amount_cents, `提现 ${amount}`],
    rejected: ['withdraw_rejected', 0, `提现 ${amount} 已解冻${why}`],
    failed: ['withdraw_rejected', amount_cents, `打款失败，金额退回${why}`],
  }
  return [{ to: 'pending', at: created_at, by: undefined }, ...moves].flatMap(({ to, at, by }) => {
    if (!byStatus[to]) return []
    const [record_type, cents, remark] = byStatus[to]
    return {
      id: `withdrawal-${id}-${to}`,
      record_type,
      cents,
      remark,
      admin_name: by,
      created_at: at,
    }
  })
}
