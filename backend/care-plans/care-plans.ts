import type { CarePlan, CarePlanStatus } from '@/domain/care-plans/care-plan'
import { Refusal } from '../core/answer'
import { localTime } from '../core/clock'
import type { Area } from '../core/platform'
import { among, collection, type Db } from '../core/store'
import { elders } from '../family/elders'
import { serviceOrders } from '../orders/order-record'

type Drawn = 'id' | 'planMonth' | 'version' | 'items' | 'createdByName'

/** A plan as it was drawn up. Its figures follow from its items and from the elder's orders. */
interface PlanRecord extends Pick<CarePlan, Drawn> {
  elderId: number
  status: CarePlanStatus
}

const plans = collection<PlanRecord>('care_plans', ['elderId'])

/** What the family has signed. */
const AGREED: CarePlanStatus[] = ['confirmed', 'executing', 'completed']

export const carePlans: Area = {
  name: 'care-plans',
  routes(api) {
    api.get('/api/v1/caregiver/care-plans', 'caregiver', ({ db, caller, query, now }) => {
      const planMonth = query.get('month') ?? monthOf(now)
      if (!/^\d{4}-(0[1-9]|1[0-2])$/.test(planMonth)) {
        throw new Refusal(400, 'BAD_MONTH', '月份格式应为 YYYY-MM')
      }
      // Accepting is not serving: anybody could take an order, read the plan and give it back.
      const familyOf = new Map(
        db(serviceOrders)
          .list({ caregiver_id: caller.id }, ({ start_time }) => start_time !== undefined)
          .flatMap(({ elder_ids = [], accountId }) =>
            elder_ids.map((id) => [id, accountId] as const),
          ),
      )
      const shown = db(plans).list({
        elderId: among([...familyOf.keys()]),
        planMonth,
        status: among(AGREED),
      })
      return { rows: shown.map((plan) => withFigures(db, plan, familyOf.get(plan.elderId)!)) }
    })
  },
  seedsAfter: ['family-elders'],
  seed(db, { now }) {
    const elder = db(elders).find({ name: '林国栋' })
    if (!elder) return
    db(plans).insert({
      elderId: elder.id,
      planMonth: monthOf(now),
      version: 2,
      status: 'confirmed',
      createdByName: '周敏',
      items: [
        {
          id: 1,
          serviceName: '上门助浴',
          freqPerWeek: 1,
          durationMinutes: 60,
          notes: '左侧肢体无力，全程坐浴椅',
        },
        { id: 2, serviceName: '步态训练', freqPerWeek: 2, durationMinutes: 45 },
        { id: 3, serviceName: '修剪指甲', freqPerWeek: 1, durationMinutes: 20 },
      ],
    })
  },
}

const monthOf = (time: number) => localTime(time).slice(0, 7)

function withFigures(db: Db, { elderId, ...plan }: PlanRecord, accountId: number): CarePlan {
  const elder = db(elders).get(elderId)
  const done = servicesDone(db, accountId, elderId, plan.planMonth)
  const weeks = daysOf(plan.planMonth) / 7
  const planned = totals(plan, ({ freqPerWeek }) => Math.round(freqPerWeek * weeks))
  const executed = totals(plan, (item) => done.filter((name) => name === item.serviceName).length)
  return {
    ...plan,
    status: plan.status === 'confirmed' && executed.times > 0 ? 'executing' : plan.status,
    elderName: elder?.name,
    elderLevel: elder?.disability_level,
    elderAge: elder?.age,
    totalTimes: planned.times,
    totalHours: planned.hours,
    executedTimes: executed.times,
    executedHours: executed.hours,
    progressRate: planned.times && Math.round((100 * executed.times) / planned.times),
  }
}

/** The names of the items that any caregiver has reported as done for an elder in a month. */
const servicesDone = (db: Db, accountId: number, elderId: number, month: string) =>
  db(serviceOrders)
    .list({ accountId, status: 'completed' })
    .filter((order) => order.elder_ids?.includes(elderId) && order.start_time?.startsWith(month))
    .flatMap(({ items_snapshot }) => items_snapshot)
    .flatMap(({ name, completed }) => (completed ? name : []))

type Item = CarePlan['items'][number]

function totals({ items }: Pick<CarePlan, 'items'>, timesOf: (item: Item) => number) {
  const times = items.reduce((sum, item) => sum + timesOf(item), 0)
  const minutes = items.reduce((sum, item) => sum + timesOf(item) * item.durationMinutes, 0)
  return { times, hours: Math.round(minutes / 6) / 10 }
}

/** Day 0 of the next month is the last of this one. */
const daysOf = (month: string) =>
  new Date(Date.UTC(Number(month.slice(0, 4)), Number(month.slice(5)), 0)).getUTCDate()
