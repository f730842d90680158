// Profit withdrawals and paid periods draw on one sum: the franchisee's share of services and goods, with
// what finance has booked by hand for it or against it.
import { settlements } from '../../caregiver/money/books'
import { localDate } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { totalOf } from '../../core/lists'
import { ANY, among, type Db } from '../../core/store'
import { goodsSharesByMonth, heldBackGoods } from '../mall-finance'
import { type DayRange, isWithin, type Whose, whereOf } from '../sums'
import { takingsOf } from '../takings'
import {
  ledgerEntries,
  owedByHand,
  type PeriodRecord,
  periodSettlements,
  profitWithdrawals,
} from './city-records'

export const amountOf = ({ amount_cents }: { amount_cents: number }) => amount_cents

const withdrawn = (db: Db, city_id: Whose, status: 'pending' | 'approved') =>
  db(profitWithdrawals).sum(amountOf, { ...whereOf(city_id), status })

const inPeriods = (db: Db, city_id: Whose, status: PeriodRecord['status']) =>
  db(periodSettlements).sum(amountOf, { ...whereOf(city_id), status })

export const drawnCents = (db: Db, city_id: Whose) =>
  withdrawn(db, city_id, 'approved') + inPeriods(db, city_id, 'paid')

/** All that a city is owed, drawn or not, in cents. */
export const dueCents = (db: Db, city_id: Whose, range: DayRange = {}) =>
  takingsOf(db, city_id, range).franchisee_cents +
  db(ledgerEntries).sum(owedByHand, whereOf(city_id), ({ occur_date }) =>
    isWithin(range, occur_date),
  )

/** What has been split and can be drawn only after `today`, in cents. */
const heldBackSplits = (db: Db, city_id: Whose, today: string, range: DayRange = {}) =>
  db(settlements).sum(
    ({ franchisee_cents }) => franchisee_cents,
    whereOf(city_id),
    ({ drawable_from, created_at }) => drawable_from > today && isWithin(range, created_at),
  )

/**
 * What can be drawn today, in cents: no more than is left there, nor than is left in the country.
 * A confirmed period is as good as paid: the transfer may have left already. Waiting withdrawals are
 * held back, except `forApproval` of one of them.
 */
export function drawableCents({ db, now }: Scene, where: Whose, { forApproval = false } = {}) {
  const today = localDate(now)
  const leftOf = (city_id: Whose) =>
    dueCents(db, city_id) -
    heldBackSplits(db, city_id, today) -
    heldBackGoods(db, city_id) -
    drawnCents(db, city_id) -
    inPeriods(db, city_id, 'confirmed') -
    (forApproval ? 0 : withdrawn(db, city_id, 'pending'))
  return Math.max(0, Math.min(leftOf(where), leftOf(ANY)))
}

/**
 * What is still owed of each month. A paid period settles its own month, and withdrawals the
 * oldest first. A refund of what was drawn already leaves a negative rest. `withPromised` also takes
 * off what is asked for or confirmed.
 */
function restsOf(db: Db, city_id: Whose, { withPromised = false } = {}) {
  const rests = new Map<string, number>()
  const add = (month: string, amount: number) => rests.set(month, (rests.get(month) ?? 0) + amount)
  for (const split of db(settlements).list(whereOf(city_id))) {
    add(split.created_at.slice(0, 7), split.franchisee_cents)
  }
  for (const { month, amount } of goodsSharesByMonth(db, city_id)) add(month, amount)
  for (const entry of db(ledgerEntries).list(whereOf(city_id))) {
    add(entry.occur_date.slice(0, 7), owedByHand(entry))
  }
  const settled = among(withPromised ? (['paid', 'confirmed'] as const) : (['paid'] as const))
  for (const one of db(periodSettlements).list({ ...whereOf(city_id), status: settled })) {
    if (one.amount_cents > 0) add(one.period, -one.amount_cents)
  }
  const months = [...rests.keys()].sort()
  const asked = withPromised ? withdrawn(db, city_id, 'pending') : 0
  let left = withdrawn(db, city_id, 'approved') + asked
  for (const month of months) {
    const taken = month === months.at(-1) ? left : Math.min(left, Math.max(0, rests.get(month)!))
    add(month, -taken)
    left -= taken
  }
  return rests
}

/** What is still owed of the months in this range, in cents. */
export const unsettledCents = (db: Db, city_id: Whose, range: DayRange = {}) =>
  [...restsOf(db, city_id)].reduce(
    (sum, [month, rest]) => (isWithin(range, `${month}-01`) ? sum + rest : sum),
    0,
  )

/** Whether a part of a month's share cannot be drawn yet. */
export function hasHeldBack({ db, now }: Scene, city_id: Whose, month: string) {
  const range = { start: `${month}-01`, end: `${month}-31` }
  const splits = heldBackSplits(db, city_id, localDate(now), range)
  return splits + heldBackGoods(db, city_id, range) > 0
}

/**
 * What is left of a month's share, in cents: neither drawn nor asked for. What the months before it
 * have been paid too much is taken off.
 */
export function payableCents(scene: Scene, city_id: Whose, month: string) {
  const rests = restsOf(scene.db, city_id, { withPromised: true })
  const before = totalOf([...rests].map(([earlier, rest]) => (earlier < month ? rest : 0)))
  const rest = (rests.get(month) ?? 0) + Math.min(0, before)
  return Math.max(0, Math.min(rest, drawableCents(scene, city_id)))
}
