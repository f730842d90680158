// Profit withdrawals and paid periods draw on one sum: the franchisee's share of services and goods, with
// what finance has booked by hand for it or against it.
import { settlements } from '../../caregiver/money/books'
import { localDate } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { totalOf } from '../../core/lists'
import { among, type Db } from '../../core/store'
import { goodsSharesByMonth, heldBackGoods } from '../mall-finance'
import { type DayRange, isWithin, type Whose } from '../sums'
import { takingsOf } from '../takings'
import {
  ledgerEntries,
  owedByHand,
  type PeriodRecord,
  periodSettlements,
  profitWithdrawals,
} from './city-records'

export const amountOf = ({ amount_cents }: { amount_cents: number }) => amount_cents

const withdrawn = (db: Db, whose: Whose, status: 'pending' | 'approved') =>
  db(profitWithdrawals).sum(amountOf, { ...whose, status })

const inPeriods = (db: Db, whose: Whose, status: PeriodRecord['status']) =>
  db(periodSettlements).sum(amountOf, { ...whose, status })

export const drawnCents = (db: Db, whose: Whose) =>
  withdrawn(db, whose, 'approved') + inPeriods(db, whose, 'paid')

/** All that a city is owed, drawn or not, in cents. */
export const dueCents = (db: Db, whose: Whose, range: DayRange = {}) =>
  takingsOf(db, whose, range).franchisee_cents +
  db(ledgerEntries).sum(owedByHand, whose, ({ occur_date }) => isWithin(range, occur_date))

/** What has been split and can be drawn only after `today`, in cents. */
const heldBackSplits = (db: Db, whose: Whose, today: string, range: DayRange = {}) =>
  db(settlements).sum(
    ({ franchisee_cents }) => franchisee_cents,
    whose,
    ({ drawable_from, created_at }) => drawable_from > today && isWithin(range, created_at),
  )

/**
 * What can be drawn today, in cents: no more than is left there, nor than is left in the country.
 * A confirmed period is as good as paid: the transfer may have left already. Waiting withdrawals are
 * held back, except `forApproval` of one of them.
 */
export function drawableCents({ db, now }: Scene, asked: Whose, { forApproval = false } = {}) {
  const today = localDate(now)
  const leftOf = (whose: Whose) =>
    dueCents(db, whose) -
    heldBackSplits(db, whose, today) -
    heldBackGoods(db, whose) -
    drawnCents(db, whose) -
    inPeriods(db, whose, 'confirmed') -
    (forApproval ? 0 : withdrawn(db, whose, 'pending'))
  return Math.max(0, Math.min(leftOf(asked), leftOf({})))
}

/**
 * What is still owed of each month. A paid period settles its own month, and withdrawals the
 * oldest first. A refund of what was drawn already leaves a negative rest. `withPromised` also takes
 * off what is asked for or confirmed.
 */
function restsOf(db: Db, whose: Whose, { withPromised = false } = {}) {
  const rests = new Map<string, number>()
  const add = (month: string, amount: number) => rests.set(month, (rests.get(month) ?? 0) + amount)
  for (const split of db(settlements).list(whose)) {
    add(split.created_at.slice(0, 7), split.franchisee_cents)
  }
  for (const { month, amount } of goodsSharesByMonth(db, whose)) add(month, amount)
  for (const entry of db(ledgerEntries).list(whose)) {
    add(entry.occur_date.slice(0, 7), owedByHand(entry))
  }
  const settled = among(withPromised ? (['paid', 'confirmed'] as const) : (['paid'] as const))
  for (const one of db(periodSettlements).list({ ...whose, status: settled })) {
    if (one.amount_cents > 0) add(one.period, -one.amount_cents)
  }
  const months = [...rests.keys()].sort()
  const asked = withPromised ? withdrawn(db, whose, 'pending') : 0
  let left = withdrawn(db, whose, 'approved') + asked
  for (const month of months) {
    const taken = month === months.at(-1) ? left : Math.min(left, Math.max(0, rests.get(month)!))
    add(month, -taken)
    left -= taken
  }
  return rests
}

/** What is still owed of the months in this range, in cents. */
export const unsettledCents = (db: Db, whose: Whose, range: DayRange = {}) =>
  [...restsOf(db, whose)].reduce(
    (sum, [month, rest]) => (isWithin(range, `${month}-01`) ? sum + rest : sum),
    0,
  )

/** Whether a part of a month's share cannot be drawn yet. */
export function hasHeldBack({ db, now }: Scene, whose: Whose, month: string) {
  const range = { start: `${month}-01`, end: `${month}-31` }
  const splits = heldBackSplits(db, whose, localDate(now), range)
  return splits + heldBackGoods(db, whose, range) > 0
}

/**
 * What is left of a month's share, in cents: neither drawn nor asked for. What the months before it
 * have been paid too much is taken off.
 */
export function payableCents(scene: Scene, whose: Whose, month: string) {
  const rests = restsOf(scene.db, whose, { withPromised: true })
  const before = totalOf([...rests].map(([earlier, rest]) => (earlier < month ? rest : 0)))
  const rest = (rests.get(month) ?? 0) + Math.min(0, before)
  return Math.max(0, Math.min(rest, drawableCents(scene, whose)))
}
