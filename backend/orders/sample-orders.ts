import type { OrderEvent } from '@/family/orders/service-order'
import { catalogItems } from '../catalog/items'
import type { Account } from '../core/auth'
import { localTime } from '../core/clock'
import type { Db } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { elders } from '../family/elders'
import { careOrder } from './care-order'
import { type OrderStatus, placeOrder } from './order-moves'
import { type OrderRecord, serviceOrders } from './order-record'

interface Sample {
  items: string[]
  /** Days from now: when it was placed, and when the visit is. */
  placed: number
  visit: number
  time: string
  status: OrderStatus
}

/** The oldest first, as they came in. */
const samples: Sample[] = [
  { items: ['外出就医陪同'], placed: -14, visit: -12, time: '08:00', status: 'completed' },
  { items: ['日常居室清洁'], placed: -9, visit: -8, time: '14:00', status: 'cancelled' },
  { items: ['上门助浴', '修剪指甲'], placed: -6, visit: -5, time: '15:00', status: 'completed' },
  { items: ['上门助浴', '足部护理'], placed: -1, visit: 1, time: '09:00', status: 'pending_visit' },
  {
    items: ['肌力训练', '步态训练'],
    placed: 0,
    visit: 2,
    time: '10:00',
    status: 'pending_dispatch',
  },
  { items: ['居家助餐'], placed: 0, visit: 1, time: '11:00', status: 'pending_payment' },
]

const SPECS: Record<string, Record<string, string>> = { 上门助浴: { place: '浴室淋浴' } }

const caregiver = {
  name: '王秀兰',
  rating: 4.9,
  title: '高级养老护理员',
  tags: ['助浴', '失能照护', '会做川菜'],
  certs: ['养老护理员证', '健康证'],
  phone: '138****0101',
}

const DAY = 86_400_000
const MINUTE = 60_000

/** Placed as the family would have done it, so that they hold what every order holds. */
export function seedOrders(db: Db, family: Account, now: number) {
  for (const sample of samples) {
    const placedAt = now + sample.placed * DAY - 40 * MINUTE
    const call = { db, now: placedAt, caller: family, body: bodyOf(db, family, sample, now) }
    const order = placeOrder(call, () => careOrder(call))
    db(serviceOrders).update(order.id, laterLife(order, sample.status, placedAt))
  }
}

function bodyOf(db: Db, family: Account, { items, visit, time }: Sample, now: number) {
  const chosen = items.map((name) => db(catalogItems).find({ name })!)
  const elder = db(elders).find({ accountId: family.id })!
  return {
    itemIds: chosen.map(({ id }) => id),
    specSelections: Object.fromEntries(
      chosen.flatMap(({ id, name }) => (SPECS[name] ? [[id, SPECS[name]]] : [])),
    ),
    elderIds: [elder.id],
    addressId: db(serviceAddresses).find({ accountId: family.id })!.id,
    scheduledDate: localTime(now + visit * DAY).slice(0, 10),
    scheduledTime: time,
    caregiverCount: 1,
    agreedAgreement: true,
    elderCondition: elder.medical_history,
    tools: chosen.flatMap(({ tools = [] }) =>
      tools.map((tool) => ({ name: String(tool), selfProvided: false })),
    ),
  }
}

/** What has happened to an order since. */
function laterLife(
  order: OrderRecord,
  status: OrderStatus,
  placedAt: number,
): Partial<OrderRecord> {
  const visitAt = Date.parse(`${order.scheduled_date}T${order.scheduled_time}:00+08:00`)
  const happened = (...events: [OrderEvent, number][]) => [
    ...order.events,
    ...events.map(([event, at]) => ({ event, created_at: localTime(at) })),
  ]
  const paid: [OrderEvent, number][] = [
    ['paid', placedAt + 2 * MINUTE],
    ['dispatched', placedAt + 2 * MINUTE],
  ]
  const accepted: [OrderEvent, number] = ['accepted', placedAt + 9 * MINUTE]
  switch (status) {
    case 'pending_dispatch':
      return {
        status,
        events: happened(...paid),
        dispatch_progress: {
          phase: 'pushing',
          pushed_count: 3,
          pushed: ['1.2公里', '1.9公里', '3.4公里'].map((distance) => ({
            result: 'pending',
            distance,
          })),
        },
      }
    case 'pending_visit':
      return { status, caregiver, events: happened(...paid, accepted) }
    case 'completed': {
      const duration_min = 92
      const end = visitAt + duration_min * MINUTE
      return {
        status,
        caregiver,
        duration_min,
        start_time: localTime(visitAt),
        end_time: localTime(end),
        items_snapshot: order.items_snapshot.map((item) => ({ ...item, completed: true })),
        events: happened(
          ...paid,
          accepted,
          ['arrived', visitAt - 6 * MINUTE],
          ['service_started', visitAt],
          ['completed', end],
        ),
      }
    }
    default:
      return { status }
  }
}
