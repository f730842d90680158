import { RESCHEDULE_MIN_AHEAD_HOURS } from '@/core/limits'
import { awaitsPlan } from '../care-plans/plan-required'
import { banOf } from '../caregiver/bars'
import { obstacleTo } from '../caregiver/order-fit'
import { underPlan } from '../catalog/booking-rules'
import { Refusal } from '../core/answer'
import type { Fields } from '../core/body'
import { HOUR, isMoment, timeAt } from '../core/clock'
import { yuan } from '../core/money'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { refuseOldPrescription } from '../hospital/booking'
import { BANDS } from '../housekeeping/bands'
import { payBack } from '../payments/refunds'
import { NOT_ARRIVED, takeBackOrder } from './caregiver-moves'
import { offerOrder } from './dispatch'
import { familyOrder } from './family-order'
import { movedPrice } from './moved-price'
import { moveOrder } from './order-moves'
import { isHospitals, type OrderRecord, visitTime } from './order-record'
import { conditionOf } from './served-people'
import { refuseOutsideHours } from './service-hours'

export const rescheduling: Area = {
  name: 'rescheduling',
  routes(api) {
    api.post('/api/v1/orders/:id/reschedule', 'family', (call) => {
      const { db, caller, now, body } = call
      const order = familyOrder(call)
      const visit = visitOf(order, body, now)
      // What was in vain at the old hour says nothing of the new one.
      const moved = { ...order, ...visit, made: undefined }
      const isOther = timeOf(visit) !== timeOf(order)
      // Who changes only the notes keeps the hour that was agreed.
      if (isOther) refuseOutsideHours(db, moved, now)
      refuseOldPrescription(moved, order.created_at.slice(0, 10))
      const price = movedPrice(order, visit)
      const isSameMonth = order.scheduled_date?.startsWith(visit.scheduled_date.slice(0, 7))
      // The order is taken from her first, so that the others are asked for the new hour, and she
      // hears of one change only.
      const isLeft = isOther && !canHerself(db, moved)
      const changes = {
        ...visit,
        ...price.changes,
        ...(isLeft && { usual_caregiver_id: order.usual_caregiver_id ?? order.caregiver_id }),
        moved_from: order.moved_from ?? plannedTime(order),
        // A plan holds for one month: a visit that leaves it needs the other month's.
        plan_id: isSameMonth ? order.plan_id : underPlan(db, moved).plan_id,
        tools_snapshot: toolsOf(order, body.tools),
        nobody_home: undefined,
        elder_condition: conditionOf(body.elderCondition) || order.elder_condition,
        // Nobody has come forward for the old hour, or could: those who are there now are asked for the
        // new one.
        ...((order.made?.lapse !== undefined || awaitsPlan(db, order)) &&
          order.caregiver_id === undefined &&
          offerOrder(db, moved, now)),
      }
      const step = { now, by: caller.id, changes }
      if (isLeft) takeBackOrder({ db, now, order: moved }, caller.id)
      // A hospital plans its nurses' ways itself.
      const hasArrived = order.status === 'pending_service' && !isHospitals(order) && !isLeft
      if (hasArrived && isOther) {
        moveOrder(db, order, 'postpone', { ...step, changes: { ...changes, ...NOT_ARRIVED } })
      } else moveOrder(db, order, 'reschedule', step)
      if (price.saved > 0) {
        const reason = '改期后不再收取夜间或节假日加价，差价原路退回'
        payBack(db, order, { amount: yuan(price.saved), type: 'difference', reason, now })
      }
      return { ok: true }
    })
  },
}

/** Whether the caregiver of an order, if it has one, can come at its new time. */
const canHerself = (db: Db, moved: OrderRecord) =>
  moved.caregiver_id === undefined ||
  isHospitals(moved) ||
  (!banOf(db, moved.caregiver_id, visitTime(moved)) && !obstacleTo(db, moved.caregiver_id, moved))

/** What the later visits of a package go by. */
const plannedTime = ({ package_times_total = 1, ...order }: OrderRecord) =>
  package_times_total > 1 ? { date: order.scheduled_date!, time: order.scheduled_time! } : undefined

const timeOf = ({ scheduled_date, scheduled_time }: Partial<OrderRecord>) =>
  `${scheduled_date} ${scheduled_time}`

function visitOf(order: OrderRecord, { scheduledDate, scheduledTime }: Fields, now: number) {
  const date = String(scheduledDate)
  const time = String(scheduledTime)
  // An order that was booked for a band moves to a band.
  const hasBand = BANDS.includes(order.scheduled_time ?? '')
  const start = hasBand ? time.slice(0, 5) : time
  if (hasBand !== BANDS.includes(time) || !isMoment(date, start)) {
    throw new Refusal(400, 'BAD_TIME', '请先选择预约日期和时段')
  }
  if (timeAt(date, start) < now + RESCHEDULE_MIN_AHEAD_HOURS * HOUR) {
    throw new Refusal(400, 'TOO_SOON', `新的预约时间需在 ${RESCHEDULE_MIN_AHEAD_HOURS} 小时之后`)
  }
  return { scheduled_date: date, scheduled_time: time }
}

/** The order's tools after a change: who brings one may change, not which the order needs. */
const toolsOf = ({ tools_snapshot }: OrderRecord, sent: unknown) =>
  tools_snapshot?.map((tool) => {
    const changed = (Array.isArray(sent) ? sent : []).find((one) => one?.name === tool.name)
    return changed ? { ...tool, selfProvided: changed.selfProvided === true } : tool
  })
