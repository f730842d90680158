import { sharesOf } from '../catalog/pricing'
import { DAY, localDate, timeAt } from '../core/clock'
import { cents } from '../core/money'
import { type OrderRecord, visitCents } from './order-record'

/**
 * The first visit of a package after a day, "YYYY-MM-DD". It keeps the weekday and the time at which
 * the present one was planned: a family that moves one visit does not move the others.
 */
export function visitAfter(day: string, order: OrderRecord) {
  const { scheduled_date = day, scheduled_time = '' } = order
  const { date: planned, time } = order.moved_from ?? { date: scheduled_date, time: scheduled_time }
  let date = planned
  do date = localDate(timeAt(date, '00:00') + 7 * DAY)
  while (date <= day)
  return { date, time }
}

/**
 * What the items of the next visit cost, in cents. A monthly package's own prices are those of all its
 * visits until the next one is planned.
 */
export function itemCents(order: OrderRecord) {
  const prices = order.items_snapshot.map(({ finalPrice = 0 }) => cents(finalPrice))
  return (order.package_times_total ?? 1) > 1 ? sharesOf(visitCents(order), prices) : prices
}

/** The visits that a package still holds, the present one first; none for an order without a day. */
export function visitsOf(order: OrderRecord) {
  const { scheduled_date: date, scheduled_time: time = '', package_times_total = 1 } = order
  if (!date) return []
  const visits = [{ date, time }]
  while (visits.length < package_times_total) {
    visits.push(visitAfter(visits.at(-1)!.date, order))
  }
  return visits
}
