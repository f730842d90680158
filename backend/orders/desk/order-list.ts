import type { OrderRow } from '@/console/orders/order-types'
import { isOpen } from '../../caregiver/order-fit'
import { readConfigs } from '../../console/configs'
import { accounts } from '../../core/auth'
import { MINUTE } from '../../core/clock'
import { pagingOf } from '../../core/paging'
import type { Area } from '../../core/platform'
import { ANY, type Db } from '../../core/store'
import { cityNameOf } from '../../location/cities'
import { OVERTIME } from '../dispatch-settings'
import type { OrderStatus } from '../order-moves'
import { isLeftWaiting, type OrderRecord, serviceOrders } from '../order-record'
import { reviewOfOrder } from '../reviews'
import { bookedMinutes, ORDER_READERS, orderBasics } from './desk-order'

/**
 * Whether staff should step in: the order was given back and nobody is named since, or it waits too
 * long.
 */
export const needsDispatcher = (order: OrderRecord, now: number) =>
  (isOpen(order) && order.made?.giveBack !== undefined) || isLeftWaiting(order, now)

function isOvertime(db: Db, order: OrderRecord, now: number) {
  if (order.status !== 'in_service' || !order.start_time || order.end_time) return false
  const allowed = bookedMinutes(order) * readConfigs(db, OVERTIME).service_overtime_ratio
  return now - Date.parse(order.start_time) > allowed * MINUTE
}

/** A piece of the order's number, of a phone or of an elder's name. */
function matcher(db: Db, keyword: string) {
  const isIn = (text?: string) => text?.toUpperCase().includes(keyword) === true
  const families = new Set(
    /^\d+$/.test(keyword)
      ? db(accounts)
          .list({ role: 'family' }, ({ phone }) => isIn(phone))
          .map(({ id }) => id)
      : [],
  )
  return ({ order_no, accountId, address_snapshot, elders_snapshot = [] }: OrderRecord) =>
    families.has(accountId) ||
    [order_no, address_snapshot?.contact_phone, ...elders_snapshot.map(({ name }) => name)].some(
      isIn,
    )
}

function rowOf(db: Db, order: OrderRecord, now: number): OrderRow {
  const review = reviewOfOrder(db, order.id)
  return {
    ...orderBasics(db, order),
    biz_block: order.biz_block,
    items_snapshot: order.items_snapshot.map(({ name }) => ({ name })),
    elders_count: order.service_count,
    city_name: cityNameOf(db, order.city_id),
    area_name: order.address_snapshot?.area_name ?? undefined,
    review_star: review?.star,
    review_platform_star: review?.platform_star,
    review_anonymous: review?.is_anonymous,
    review_content: review?.content,
    overdue: needsDispatcher(order, now),
    overtime: isOvertime(db, order, now),
    reject_count: order.declined?.length ?? 0,
  }
}

export const deskOrderList: Area = {
  name: 'desk-order-list',
  configKeys: OVERTIME,
  routes(api) {
    api.get('/api/v1/admin/orders', ORDER_READERS, ({ db, now, cities, query }) => {
      const wanted = query.get('status') || 'all'
      const status = wanted === 'exception' ? 'pending_dispatch' : (wanted as OrderStatus | 'all')
      const keyword = query.get('keyword')?.trim().toUpperCase()
      const tests = [
        ...(wanted === 'exception' ? [(order: OrderRecord) => needsDispatcher(order, now)] : []),
        ...(keyword ? [matcher(db, keyword)] : []),
      ]
      const { list, total } = db(serviceOrders).page({
        where: { city_id: cities.where, status: status === 'all' ? ANY : status },
        fits: tests.length > 0 ? (order) => tests.every((test) => test(order)) : undefined,
        ...pagingOf(query),
      })
      return { list: list.map((order) => rowOf(db, order, now)), total }
    })
  },
}
