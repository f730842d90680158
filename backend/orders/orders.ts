import { own } from '../core/answer'
import { accounts } from '../core/auth'
import { localDate } from '../core/clock'
import { pageOf } from '../core/paging'
import type { Area } from '../core/platform'
import { careOrder } from './care-order'
import { catchUp, familyOrder } from './family-order'
import { isPeriodic, orderDetail, orderEntry, periodicEntry } from './order-answers'
import { placeOrder } from './order-moves'
import { type OrderRecord, serviceOrders } from './order-record'
import { seedOrders } from './sample-orders'

const OVER = ['completed', 'cancelled', 'refunding', 'refunded']

/** What families have ordered. */
export const orders: Area = {
  name: 'orders',
  routes(api) {
    api.post('/api/v1/orders', 'family', (call) =>
      orderDetail(
        call,
        placeOrder(call, () => careOrder(call)),
      ),
    )

    api.get('/api/v1/orders', 'family', ({ db, caller, query, now }) => {
      catchUp(db, now)
      const status = query.get('status') || 'all'
      const isAsked = (order: OrderRecord) =>
        (!query.get('active') || !OVER.includes(order.status)) &&
        (status === 'all' || order.status === status)
      const found = db(serviceOrders)
        .list((order) => order.accountId === caller.id && isAsked(order))
        .reverse()
      const list = pageOf(found, query).map((order) => orderEntry(db, order))
      return { list, total: found.length }
    })

    api.get('/api/v1/orders/periodic', 'family', ({ db, caller, now }) => {
      const today = localDate(now)
      const found = db(serviceOrders)
        .list((order) => order.accountId === caller.id && isPeriodic(order))
        .reverse()
      return { list: found.map((order) => periodicEntry(db, order, today)) }
    })

    api.get('/api/v1/orders/by-no/:no', 'family', ({ db, caller, params }) => {
      const order = db(serviceOrders).find({ order_no: params.no })
      return { id: own(order, ({ accountId }) => accountId === caller.id).id }
    })

    api.get('/api/v1/orders/:id', 'family', (call) => orderDetail(call, familyOrder(call)))
  },
  seed(db, { now }) {
    const family = db(accounts).find({ role: 'family', phone: '13800000001' })
    if (family) seedOrders(db, family, now)
  },
}
