import { adjustments, balanceOf, incomeOf, isByHand, settlements } from '../caregiver/money/books'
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

/** Under which id an entry by hand stands among the sheets of orders. */
export const idByHand = (id: number) => 0 - id

/**
 * A caregiver's sheets by their ids, with what payouts have covered of each. A payout covers what her
 * orders had brought when she asked for it, the oldest first, and only then what staff have added. It
 * stays paid, whatever is refunded later.
 */
export function paidSheets(db: Db, caregiver_id: number) {
  const ofOrders = db(settlements)
    .list({ caregiver_id, settle_status: 'settled' })
    .sort(byTime)
    .map(({ id, order_id }) => ({ id, entries: db(settlements).list({ order_id }) }))
  const added = db(adjustments)
    .list({ caregiver_id }, (one) => isByHand(one) && one.amount_cents > 0)
    .sort(byTime)
    .map(({ id, created_at, amount_cents }) => ({
      id: idByHand(id),
      entries: [{ created_at, caregiver_cents: amount_cents }],
    }))
  const sheets = [...ofOrders, ...added].map((sheet) => ({ ...sheet, paid_cents: 0 }))
  /** What is left to be paid of what an order had brought until then. */
  const openOf = ({ entries, paid_cents }: (typeof sheets)[number], until = '9') =>
    Math.max(
      0,
      totalOf(entries.filter((one) => one.created_at <= until).map(incomeOf)) - paid_cents,
    )

  const payouts = db(withdrawals).list({ caregiver_id }, ({ paid_at }) => paid_at !== undefined)
  for (const { amount_cents, created_at } of payouts.sort(byTime)) {
    let rest = amount_cents
    for (const sheet of sheets) {
      const part = Math.min(rest, openOf(sheet, created_at))
      sheet.paid_cents += part
      rest -= part
    }
  }

  // What tax, staff or later refunds have taken from her is not to be paid either.
  const { balance, unpaid } = balanceOf(db, caregiver_id)
  let taken = totalOf(sheets.map((sheet) => openOf(sheet))) - Math.max(0, balance + unpaid)
  return new Map(
    sheets.map((sheet): [number, PaidSheet] => {
      const part = Math.min(Math.max(0, taken), openOf(sheet))
      taken -= part
      return [sheet.id, { paid_cents: sheet.paid_cents, unpaid_cents: openOf(sheet) - part }]
    }),
  )
}
