import {
  isBought,
  isOver,
  isUnaccepted,
  type OrderStatus,
  statusesThat,
} from '@/core/status/order-status'
import { ownOr404 } from '../core/answer'
import { accounts } from '../core/auth'
import { DAY } from '../core/clock'
import { pagingOf } from '../core/paging'
import type { Area } from '../core/platform'
import { senderOf } from '../core/sender'
import { watchingPrescriptions } from '../hospital/alerts'
import { openWorkOrder } from '../hospital/booking'
import { careOrder } from './care-order'
import { familyOrder } from './family-order'
import {
  isPeriodic,
  orderDetail,
  orderEntry,
  periodicEntry,
  statusForFamily,
} from './order-answers'
import { placeOrder } from './order-moves'
import { awaitsSignature, type OrderRecord, serviceOrders } from './order-record'
import { seedOrders } from './sample-orders'
import { refuseOutsideHours } from './service-hours'

/** What some filters hold besides the status that they name. */
const WIDER = new Map<string, readonly OrderStatus[]>([
  // A sign-up that is paid reads "待接单" as well.
  ['pending_dispatch', statusesThat(isUnaccepted)],
  // A visit has no status of its own for "paid": it is, as long as it is not over.
  ['paid', statusesThat((one) => isBought(one) && one.status !== 'completed')],
])

const statusesOf = (filter: string) => WIDER.get(filter) ?? [filter as OrderStatus]

/** How long the home asks for the signature under a service. */
const SIGNING = 7 * DAY

const isActive = (order: OrderRecord, now: number) =>
  !isOver(order) || (awaitsSignature(order) && Date.parse(order.reported_at!) + SIGNING > now)

/** What families have ordered. */
export const orders: Area = {
  name: 'orders',
  routes(api) {
    api.post('/api/v1/orders', 'family', (call) =>
      watchingPrescriptions(call, () => {
        const order = placeOrder(call, () => careOrder(call))
        refuseOutsideHours(call.db, order, call.now)
        openWorkOrder({ ...call, ip: senderOf(call.request) }, order)
        return orderDetail(call, order)
      }),
    )

    api.get('/api/v1/orders', 'family', ({ db, caller, query, now }) => {
      const filter = query.get('status') || 'all'
      const { list, total } = db(serviceOrders).page({
        where: { accountId: caller.id },
        fits: (order) =>
          (filter === 'all' || statusesOf(filter).includes(statusForFamily(db, order))) &&
          (!query.get('active') || isActive(order, now)),
        ...pagingOf(query),
      })
      return { list: list.map((order) => orderEntry(db, order, now)), total }
    })

    api.get('/api/v1/orders/periodic', 'family', ({ db, caller, now }) => {
      const found = db(serviceOrders).list({ accountId: caller.id }, isPeriodic).reverse()
      return { list: found.map((order) => periodicEntry(db, order, now)) }
    })

    api.get('/api/v1/orders/by-no/:no', 'family', ({ db, caller, params }) => {
      const order = db(serviceOrders).find({ order_no: params.no })
      return { id: ownOr404(order, ({ accountId }) => accountId === caller.id).id }
    })

    api.get('/api/v1/orders/:id', 'family', (call) => orderDetail(call, familyOrder(call)))
  },
  seedsAfter: [
    'catalog',
    'order-contracts',
    'location-lookups',
    'service-addresses',
    'family-elders',
    'care-workers',
    'caregiver-standing',
    'payments',
    'site-config',
    'travel-fees',
  ],
  seed(db, { now }) {
    const family = db(accounts).find({ role: 'family', phone: '13800000001' })
    if (family) seedOrders(db, family, now)
  },
}
