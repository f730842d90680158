import type { OrderStatus } from '@/core/status/order-status'
import { catalogItems } from '../catalog/items'
import { ownOr404 } from '../core/answer'
import type { Account } from '../core/auth'
import { DAY, localDate, localTime, MINUTE } from '../core/clock'
import type { Db } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { elders } from '../family/elders'
import { careOrder } from './care-order'
import { moveOrder, placeOrder } from './order-moves'
import { serviceOrders, visitTime } from './order-record'
import { type Played, playOrder } from './play-order'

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
  { items: ['上门助浴', '足部护理'], placed: -1, visit: 1, time: '16:00', status: 'pending_visit' },
  {
    items: ['肌力训练', '步态训练'],
    placed: 0,
    visit: 2,
    time: '10:00',
    status: 'pending_dispatch',
  },
  { items: ['居家助餐'], placed: 0, visit: 1, time: '12:00', status: 'pending_payment' },
]

const SPECS: Record<string, Record<string, string>> = { 上门助浴: { place: '浴室淋浴' } }

/** The first moves of a sample order, each with the minutes after it was placed. */
const SINCE_PLACED: [Played['move'], number][] = [
  ['pay', 2],
  ['accept', 9],
]
/** The later moves of a sample order, each with the minutes after the time of the visit. */
const SINCE_VISIT: [Played['move'], number][] = [
  ['arrive', -6],
  ['start', 0],
  ['end', 92],
  ['complete', 95],
]

/**
 * Adds the sample family's orders. They are placed and served as in real life, and so hold what
 * every order holds.
 */
export function seedOrders(db: Db, family: Account, now: number) {
  place(db, family, now, samples)
  signFirst(db, family)
}

/** Adds the sample family's orders that book nothing in the ledgers. */
export function seedUnsettledOrders(db: Db, family: Account, now: number) {
  place(
    db,
    family,
    now,
    samples.filter(({ status }) => status !== 'completed'),
  )
}

function place(db: Db, family: Account, now: number, chosen: Sample[]) {
  for (const sample of chosen) {
    const placedAt = now + sample.placed * DAY - 40 * MINUTE
    const call = { db, now: placedAt, caller: family, body: bodyOf(db, family, sample, now) }
    const order = placeOrder(call, () => careOrder(call))
    const { id } = order
    const visitAt = visitTime(order)
    if (sample.status === 'cancelled') {
      const changes = { cancel_reason: '家里人周末自己打扫了' }
      moveOrder(db, { id }, 'cancel', { now: placedAt + 20 * MINUTE, by: family.id, changes })
      continue
    }
    const road = [
      ...SINCE_PLACED.map(([move, minutes]) => ({ move, at: placedAt + minutes * MINUTE })),
      ...SINCE_VISIT.map(([move, minutes]) => ({ move, at: visitAt + minutes * MINUTE })),
    ]
    for (const { move, at } of road) {
      if (db(serviceOrders).get(id)!.status === sample.status) break
      // The one that waits is paid just now, so that its pushes have not run out.
      playOrder({ db, now: sample.status === 'pending_dispatch' ? now : at }, { id, move })
    }
  }
}

/** Signs for the oldest service. The last one waits for the family. */
function signFirst(db: Db, family: Account) {
  const order = db(serviceOrders).find({ accountId: family.id, status: 'completed' })!
  const now = Date.parse(order.reported_at!) + 35 * MINUTE
  const signerName = family.profile.realName ?? ''
  const signature = { file: '/sample/signature.png', signerName, signedAt: localTime(now) }
  moveOrder(db, order, 'sign', { now, by: family.id, changes: { signature } })
}

function bodyOf(db: Db, family: Account, { items, visit, time }: Sample, now: number) {
  const chosen = items.map((name) => ownOr404(db(catalogItems).find({ name }), Boolean))
  const elder = db(elders).find({ accountId: family.id })!
  return {
    itemIds: chosen.map(({ id }) => id),
    specSelections: Object.fromEntries(
      chosen.flatMap(({ id, name }) => (SPECS[name] ? [[id, SPECS[name]]] : [])),
    ),
    elderIds: [elder.id],
    addressId: db(serviceAddresses).find({ accountId: family.id })!.id,
    scheduledDate: localDate(now + visit * DAY),
    scheduledTime: time,
    caregiverCount: 1,
    agreedAgreement: true,
    elderCondition: elder.medical_history,
    tools: chosen.flatMap(({ tools = [] }) =>
      tools.map((tool) => ({ name: String(tool), selfProvided: false })),
    ),
  }
}
