import { accounts } from '../core/auth'
import { MINUTE } from '../core/clock'
import type { Scene } from '../core/levers'
import type { Db } from '../core/store'
import { confirmPayment, openPayment } from '../payments/payments'
import { refundsOf } from '../payments/refunds'
import { soundPath } from '../speech/speech'
import {
  acceptOrder,
  arriveAtOrder,
  assignOrder,
  completeOrder,
  endService,
  findNobody,
  giveBackOrder,
  type Step,
  startService,
  tellOfRecording,
} from './caregiver-moves'
import { type OrderRecord, placeOfOrder, serviceOrders } from './order-record'
import { archiveRecording } from './service-recordings'
import { addTrackPoint } from './track'
import { judgeRefund } from './undone'

/** What somebody other than the family does to an order, with all that comes of it. */
const PLAYED = {
  pay({ db, now, order }: Step) {
    confirmPayment(db, openPayment(db, order, 'wechat', now).id, now)
  },
  assign: (step: Step) => assignOrder(step, 0),
  accept: acceptOrder,
  giveBack: (step: Step) => giveBackOrder(step, '时间冲突'),
  arrive(step: Step) {
    drive(step)
    arriveAtOrder(step, placeOfOrder(step.order) ?? 'manual')
  },
  findNobody,
  start(step: Step) {
    tellOfRecording(step)
    startService({ ...step, order: step.db(serviceOrders).get(step.order.id)! })
  },
  end: (step: Step) => {
    if (step.order.end_time) return
    stay(step)
    endService(step, placeOfOrder(step.order) ?? 'manual', soundPath(60))
  },
  complete(step: Step, isAllDone: boolean) {
    const { db, order } = step
    const { id, items_snapshot } = order
    const extra = soundPath(90)
    db(serviceOrders).update(id, { media: photosOf(order), extra_recordings: [extra] })
    archiveRecording(db, order, extra, step.now)
    const report = items_snapshot.map(({ name }, at) => ({
      name,
      completed: isAllDone || at < items_snapshot.length - 1,
      reason: '老人说累了想休息，与家属电话确认后未做',
    }))
    completeOrder(step, report)
  },
}

export interface Played {
  /** The newest order is meant when there is no id. */
  id?: number
  move: keyof typeof PLAYED
  /** The phone of the caregiver. */
  caregiver?: string
  /** Leaves the last item of the order undone. */
  undone?: boolean
}

/** A shortcut for tests and sample data, through the routes' own moves. Tells the new status. */
export function playOrder(
  { db, now }: Scene,
  { id, move, caregiver: phone = '13800000101', undone = false }: Played,
) {
  const order = orderOf(db, id)
  const caregiver = db(accounts).find({ role: 'caregiver', phone })
  if (!caregiver) throw new Error(`No caregiver with the phone ${phone}`)
  PLAYED[move]({ db, now, order, caregiver }, !undone)
  return db(serviceOrders).get(order.id)!.status
}

const DRIVE_POINTS = 12
const POINT_EVERY = 30_000

/** Plays the last minutes of the caregiver's way there. */
function drive({ db, now, order }: Step) {
  const place = placeOfOrder(order)
  if (!place) return
  for (let left = DRIVE_POINTS; left > 0; left--) {
    const point = { lat: place.lat - left * 0.0007, lng: place.lng + left * 0.0005 }
    addTrackPoint(db, order.id, point, now - left * POINT_EVERY)
  }
}

const STAY_POINTS = 24

/**
 * Plays where the caregiver was during the service: seldom, but often enough for a track without a
 * break.
 */
function stay({ db, now, order }: Step) {
  const place = placeOfOrder(order)
  const start = Date.parse(order.start_time ?? '')
  for (let count = 1; place && count <= STAY_POINTS; count++) {
    const at = start + count * 10 * MINUTE
    if (at < now) addTrackPoint(db, order.id, place, at)
  }
}

const PICTURES = { 助浴: 'bath', 就医: 'escort', 训练: 'rehab', 理发: 'haircut', 按摩: 'massage' }

function photosOf({ items_snapshot }: OrderRecord): OrderRecord['media'] {
  const names = items_snapshot.map(({ name }) => name).join()
  const [, picture] = Object.entries(PICTURES).find(([word]) => names.includes(word)) ?? []
  return [{ kind: 'photo', file: `/sample/service${picture ? `-${picture}` : ''}.webp` }]
}

interface Decided {
  /** The newest order is meant when there is no id. */
  id?: number
  approve: boolean
  rejectReason?: string
}

/** A shortcut for tests past the refund desk, which knows the refund by its order. */
export function playRefund({ db, now }: Scene, { id, ...decision }: Decided) {
  const order = orderOf(db, id)
  const refund = refundsOf(db, order).at(-1)
  if (!refund) throw new Error(`No refund of the order ${order.id}`)
  judgeRefund(db, { ...decision, id: refund.id, now })
}

function orderOf(db: Db, id?: number): OrderRecord {
  const order = id === undefined ? db(serviceOrders).last() : db(serviceOrders).get(id)
  if (!order) throw new Error(`No order ${id}`)
  return order
}
