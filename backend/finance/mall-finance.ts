import { cents, yuan } from '../core/money'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { among, type Db } from '../core/store'
import { cityNameOf } from '../location/cities'
import { type MallOrderRecord, mallOrders } from '../mall/order-record'
import { payments } from '../payments/payment-record'
import { type CityFilter, type DayRange, FINANCE_READERS, isWithin } from './sums'

/** The statuses of an order that is paid and not paid back. */
const SOLD = ['pending_shipment', 'shipped', 'completed', 'refunding'] as const

/** What goods have brought in, by the day of their order. */
export function mallSumsOf(db: Db, city_id: CityFilter, range: DayRange = {}) {
  const where = { city_id, status: among(SOLD) } as const
  const fits = ({ created_at }: MallOrderRecord) => isWithin(range, created_at)
  const sum = (field: 'total_amount' | 'commission_amount' | 'franchisee_amount') =>
    db(mallOrders).sum((order) => cents(order[field]), where, fits)
  return {
    count: db(mallOrders).count(where, fits),
    total_cents: sum('total_amount'),
    hq_cents: sum('commission_amount'),
    franchisee_cents: sum('franchisee_amount'),
  }
}

export const mallFinance: Area = {
  name: 'mall-finance',
  routes(api) {
    api.get('/api/v1/admin/mall/finance', FINANCE_READERS, ({ db, cities }) => {
      const { total_cents, hq_cents, franchisee_cents } = mallSumsOf(db, cities.where)
      const status = among([...SOLD, 'refunded'] as const)
      return {
        summary: {
          total_amount: yuan(total_cents),
          commission_amount: yuan(hq_cents),
          franchisee_amount: yuan(franchisee_cents),
        },
        rows: db(mallOrders)
          .page({ where: { city_id: cities.where, status } })
          .list.map((order) => rowOf(db, order)),
      }
    })
  },
}

const rowOf = (db: Db, order: MallOrderRecord) => ({
  ...pick(order, [
    'id',
    'order_no',
    'status',
    'total_amount',
    'created_at',
    'commission_amount',
    'commission_rate_snapshot',
    'franchisee_amount',
  ]),
  city_name: cityNameOf(db, order.city_id),
  items_snapshot: order.items_snapshot.map((line) =>
    pick(line, ['name', 'quantity', 'commissionRate']),
  ),
  paid_at: db(payments).find({ mall_order_id: order.id, status: 'paid' })?.paid_at,
})
