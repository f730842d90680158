import type { ScheduleSlot } from '@/caregiver/account/schedule/week'
import { badField } from '../core/answer'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { type OrderRecord, visitMoment } from '../orders/order-record'

/** A caregiver's week, under the account's id. */
export const schedules = collection<Row & { slots: ScheduleSlot[] }>('caregiver_schedules')

const MOST_SLOTS = 70

/** Whether the visit begins in one of her slots. Who has never saved a week is always there. */
export function isScheduled(db: Db, accountId: number, order: OrderRecord) {
  const { date, time } = visitMoment(order)
  const saved = db(schedules).get(accountId)
  if (!saved || !date) return true
  const day = new Date(date).getUTCDay()
  return saved.slots.some(({ weekday, start_time: start, end_time: end }) =>
    start < end
      ? weekday === day && start <= time && time < end
      : (weekday === day && start <= time) || ((weekday + 1) % 7 === day && time < end),
  )
}

export const schedule: Area = {
  name: 'caregiver-schedule',
  routes(api) {
    const path = '/api/v1/caregiver/schedule'

    api.get(path, 'caregiver', ({ db, caller }) => db(schedules).get(caller.id)?.slots ?? [])

    api.put(path, 'caregiver', ({ db, caller, body: { slots } }) => {
      if (!Array.isArray(slots) || slots.length > MOST_SLOTS) throw badSlots()
      db(schedules).put({ id: caller.id, slots: slots.map(slotOf) })
      return { ok: true }
    })
  },
}

const badSlots = () => badField('排班时段不正确')

const isTime = (value: unknown): value is string =>
  typeof value === 'string' && /^([01]\d|2[0-3]):[0-5]\d$/.test(value)

function slotOf(sent: Record<string, unknown> | null): ScheduleSlot {
  const { startTime, endTime } = sent ?? {}
  const weekday = [0, 1, 2, 3, 4, 5, 6].find((day) => day === sent?.weekday)
  if (weekday === undefined || !isTime(startTime) || !isTime(endTime) || startTime === endTime) {
    throw badSlots()
  }
  return { weekday, start_time: startTime, end_time: endTime }
}
