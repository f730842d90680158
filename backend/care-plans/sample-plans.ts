import { localTime } from '../core/clock'
import type { Db } from '../core/store'
import { elders } from '../family/elders'
import { plans, signOffs } from './plan-record'
import { adjustPlan, issuePlan } from './planner'

const BATH = {
  serviceName: '上门助浴',
  freqPerWeek: 1,
  durationMinutes: 60,
  notes: '左侧肢体无力，全程坐浴椅',
}
const WALKING = { serviceName: '步态训练', freqPerWeek: 2, durationMinutes: 45 }
const NAILS = { serviceName: '修剪指甲', freqPerWeek: 1, durationMinutes: 20 }
const MEALS = { serviceName: '居家助餐', freqPerWeek: 2, durationMinutes: 60, notes: '糖尿病饮食' }

/** One plan that was adjusted and is signed, and one that waits for its signature. */
export function seedPlans(db: Db, now: number) {
  const [father, mother] = ['林国栋', '陈桂芳'].map((name) => db(elders).find({ name }))
  if (!father || !mother) return
  const { id } = issuePlan({ db, now }, { elderId: father.id, items: [BATH, NAILS] })
  const { version } = adjustPlan({ db, now }, { id, items: [BATH, WALKING, NAILS] })
  db(plans).update(id, { status: 'confirmed' })
  db(signOffs).insert({
    planId: id,
    version,
    confirmedByName: '林晓雯',
    confirmedAt: localTime(now),
    file: '/sample/signature.png',
    signIp: '203.0.113.26',
  })
  issuePlan({ db, now }, { elderId: mother.id, items: [MEALS, NAILS], remark: '尽量安排在上午' })
}
