import { underPlan } from '../catalog/booking-rules'
import { Refusal } from '../core/answer'
import type { Fields } from '../core/body'
import { HOUR, isMoment, timeAt } from '../core/clock'
import type { Area } from '../core/platform'
import { refuseOldPrescription } from '../hospital/booking'
import { BANDS } from '../housekeeping/bands'
import { NOT_ARRIVED } from './caregiver-moves'
import { offerOrder } from './dispatch'
import { familyOrder } from './family-order'
import { moveOrder } from './order-moves'
import { isHospitals, type OrderRecord } from './order-record'
import { conditionOf } from './served-people'
import { refuseOutsideHours } from './service-hours'

const LEAST_HOURS = 2

export const rescheduling: Area = {
  name: 'rescheduling',
  routes(api) {
    api.post('/api/v1/orders/:id/reschedule', 'family', (call) => {
      const { db, caller, now, body } = call
      const order = familyOrder(call)
      const visit = visitOf(order, body, now)
      refuseOutsideHours(db, { ...order, ...visit }, now)
      refuseOldPrescription({ ...order, ...visit }, order.created_at.slice(0, 10))
      const isSameMonth = order.scheduled_date?.startsWith(visit.scheduled_date.slice(0, 7))
      const changes = {
        ...visit,
        // A plan holds for one month: a visit that leaves it needs the other month's.
        plan_id: isSameMonth ? order.plan_id : underPlan(db, { ...order, ...visit }).plan_id,
        tools_snapshot: toolsOf(order, body.tools),
        elder_condition: conditionOf(body.elderCondition) || order.elder_condition,
        // Nobody has come forward for the old hour: those who are there now are asked for the new one.
        ...(order.made?.lapse !== undefined && offerOrder(db, { ...order, ...visit }, now)),
      }
      const step = { now, by: caller.id, changes }
      // A hospital plans its nurses' ways itself.
      const hasArrived = order.status === 'pending_service' && !isHospitals(order)
      if (hasArrived && timeOf(visit) !== timeOf(order)) {
        moveOrder(db, order, 'postpone', { ...step, changes: { ...changes, ...NOT_ARRIVED } })
      } else moveOrder(db, order, 'reschedule', step)
      return { ok: true }
    })
  },
}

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
  if (timeAt(date, start) < now + LEAST_HOURS * HOUR) {
    throw new Refusal(400, 'TOO_SOON', `新的预约时间需在 ${LEAST_HOURS} 小时之后`)
  }
  return { scheduled_date: date, scheduled_time: time }
}

/** The order's tools after a change: who brings one may change, not which the order needs. */
const toolsOf = ({ tools_snapshot }: OrderRecord, sent: unknown) =>
  tools_snapshot?.map((tool) => {
    const changed = (Array.isArray(sent) ? sent : []).find((one) => one?.name === tool.name)
    return changed ? { ...tool, selfProvided: changed.selfProvided === true } : tool
  })
