import type { ScheduleSlot } from '@/caregiver/account/schedule/week'
import { badField } from '../core/answer'
import { HOUR, localTime } from '../core/clock'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { hasDay, type OrderRecord, visitTime } from '../orders/order-record'

/** A caregiver's week, under the account's id. */
export const schedules = collection<Row & { slots: ScheduleSlot[] }>('caregiver_schedules')

const MOST_SLOTS = 70

/** The week has two breaks of this length, which belong to no band that could be ticked. */
const BREAK = 2 * HOUR

/**
 * Whether the visit begins in one of her slots, or in the break between two. Who has never saved a
 * week is always there.
 */
export function isScheduled(db: Db, accountId: number, order: OrderRecord) {
  const saved = db(schedules).get(accountId)
  if (!saved || !hasDay(order)) return true
  const at = visitTime(order)
  const isThere = (moment: number) => saved.slots.some((slot) => isWithin(slot, localTime(moment)))
  return isThere(at) || (isThere(at - BREAK) && isThere(at + BREAK))
}

function isWithin({ weekday, start_time: start, end_time: end }: ScheduleSlot, moment: string) {
  const day = new Date(moment.slice(0, 10)).getUTCDay()
  const time = moment.slice(11, 16)
  return start < end
    ? weekday === day && start <= time && time < end
    : (weekday === day && start <= time) || ((weekday + 1) % 7 === day && time < end)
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
