import type {
  CaregiverAppointments,
  CaregiverDispatches,
  CaregiverHall,
} from '@/caregiver/work/caregiver-order'
import type { Account } from '../core/auth'
import { localDate } from '../core/clock'
import { cents } from '../core/money'
import { pageOf } from '../core/paging'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { signedAddress } from '../files/stored-files'
import { hasDeclined, offeredTo } from '../orders/dispatch'
import { catchUp } from '../orders/family-order'
import { type OrderRecord, serviceOrders } from '../orders/order-record'
import { distanceTo } from './listen-rules'
import { availableOf, estimatedIncome, incomeOn } from './money/income'
import { isInTrip, isOpen, misfit } from './order-fit'
import { orderView } from './order-view'
import { mayTakeOrders, standingOf, workStateOf } from './standing'

interface Asked {
  db: Db
  now: number
  caller?: Account
}

const visitOf = (order: OrderRecord) => `${order.scheduled_date} ${order.scheduled_time}`
const soonestFirst = (a: OrderRecord, b: OrderRecord) => visitOf(a).localeCompare(visitOf(b))

/** Who may take orders is shown those that are for her; all others see how much work there is. */
function openOrders({ db, now, caller }: Asked) {
  catchUp(db, now)
  const open = db(serviceOrders).list(isOpen).sort(soonestFirst)
  if (!mayTakeOrders(db, caller)) return open
  return open.filter((order) => !hasDeclined(order, caller.id) && !misfit(db, caller.id, order))
}

const ownOrders = ({ db, caller }: Asked) =>
  caller ? db(serviceOrders).list({ caregiver_id: caller.id }).sort(soonestFirst) : []

const views = (asked: Asked, orders: OrderRecord[]) =>
  orders.map((order) => orderView(asked, order))

/** The pools in which caregivers find their orders. */
export const hall: Area = {
  name: 'hall',
  routes(api) {
    api.get('/api/v1/caregiver/hall', 'public', (call): CaregiverHall => {
      const { db, now, caller } = call
      const own = ownOrders(call)
      const active = own.filter(isInTrip)
      const lists = { active: views(call, active), available: views(call, openOrders(call)) }
      if (caller?.role !== 'caregiver') return { ...standingOf(caller), ...lists }

      const { isOnline, missingRequired } = workStateOf(db, caller.id)
      return {
        ...standingOf(caller),
        ...lists,
        isOnline,
        qualification: { readyToWork: missingRequired.length === 0, missingRequired },
        todayStats: {
          todayIncome: incomeOn(db, caller.id, localDate(now)),
          todayDone: own.filter(({ reported_at }) => reported_at?.startsWith(localDate(now)))
            .length,
          inProgress: active.length,
          expectedIncome: active.reduce((sum, one) => sum + cents(estimatedIncome(one)), 0) / 100,
        },
        balance: availableOf(db, caller.id),
        nickname: caller.profile.nickname,
        avatarUrl: caller.avatarKey && signedAddress(call, caller.avatarKey),
        phone: caller.phone,
      }
    })

    api.get('/api/v1/caregiver/dispatches', 'public', (call): CaregiverDispatches => {
      const { db, caller } = call
      const taker = mayTakeOrders(db, caller) ? caller : undefined
      const assigned = ownOrders(call).filter(({ status }) => status === 'pending_dispatch')
      const pushed = openOrders(call).filter((order) =>
        offeredTo(db, order).some(({ accountId }) => !taker || accountId === taker.id),
      )
      const pending = [...assigned, ...pushed].map((order) => {
        const metres = taker && distanceTo(db, taker.id, order)
        return {
          ...orderView(call, order),
          push_type: isOpen(order) ? 'pushed' : 'assigned',
          distance: metres === undefined ? undefined : `${(metres / 1000).toFixed(1)}km`,
        }
      })
      return { ...standingOf(caller), pending }
    })

    api.get('/api/v1/caregiver/appointments', 'public', (call): CaregiverAppointments => {
      const entries = (orders: OrderRecord[]) =>
        orders
          .filter((one) => one.order_mode === 'appointment' || isLater(one, call.now))
          .map((order) => ({ ...orderView(call, order), total_amount: order.total_amount }))
      return {
        ...standingOf(call.caller),
        mine: entries(ownOrders(call).filter(({ status }) => status === 'pending_visit')),
        available: entries(openOrders(call)),
      }
    })

    api.get('/api/v1/caregiver/orders', 'caregiver', (call) => {
      const status = call.query.get('status')
      const found = ownOrders(call)
        .filter((order) => !status || order.status === status)
        .reverse()
      return { list: views(call, pageOf(found, call.query)), total: found.length }
    })
  },
}

const isLater = ({ scheduled_date = '' }: OrderRecord, now: number) =>
  scheduled_date > localDate(now)
