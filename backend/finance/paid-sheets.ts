import { balanceOf, incomeOf, settlements } from '../caregiver/money/books'
import { withdrawals } from '../caregiver/money/withdrawal-record'
import { totalOf } from '../core/lists'
import type { Db } from '../core/store'

/** What has been paid out of a sheet, and what is still to be paid. */
export interface PaidSheet {
  paid_cents: number
  unpaid_cents: number
}

const byTime = (a: { created_at: string }, b: { created_at: string }) =>
  a.created_at.localeCompare(b.created_at)

/**
 * A caregiver's sheets by their ids, with what payouts have covered of each. A payout covers what her
 * orders had brought when she asked for it, the oldest first, and only then what staff have added.
 */
export function paidSheets(db: Db, caregiver_id: number) {
  const sheets = db(settlements)
    .list({ caregiver_id, settle_status: 'settled' })
    .sort(byTime)
    .map(({ id, order_id, created_at }) => {
      const share = db(settlements).sum(incomeOf, { order_id })
      return { id, created_at, share, open: share }
    })
  /** Takes so much from what is open of the sheets until then, the oldest first. */
  function close(cents: number, until = '9') {
    let rest = cents
    for (const sheet of sheets) {
      if (rest <= 0 || sheet.created_at > until) return
      const part = Math.min(rest, sheet.open)
      sheet.open -= part
      rest -= part
    }
  }

  const payouts = db(withdrawals).list({ caregiver_id }, ({ paid_at }) => paid_at !== undefined)
  for (const { amount_cents, created_at } of payouts.sort(byTime)) close(amount_cents, created_at)
  const paid = sheets.map(({ share, open }) => share - open)
  // What tax or staff have taken from her is not to be paid either.
  const { balance, unpaid } = balanceOf(db, caregiver_id)
  close(totalOf(sheets.map(({ open }) => open)) - Math.max(0, balance + unpaid))
  return new Map(
    sheets.map(({ id, open }, at): [number, PaidSheet] => [
      id,
      { paid_cents: paid[at]!, unpaid_cents: open },
    ]),
  )
}
