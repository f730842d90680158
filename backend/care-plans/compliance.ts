import type { CarePlan, CarePlanDetail } from '@/domain/care-plans/care-plan'

/** What a month has to hold at each level of disability. An example: each city has its own rules. */
const LEAST = [
  { times: 0, hours: 0 },
  { times: 4, hours: 4 },
  { times: 8, hours: 10 },
  { times: 12, hours: 16 },
  { times: 16, hours: 22 },
  { times: 20, hours: 30 },
]

export function complianceOf(plan: CarePlan): CarePlanDetail['compliance'] {
  const least = LEAST[plan.elderLevel ?? -1]
  if (!least) return { ok: null, note: '老人尚无正式评估结论，完成失能评估后自动校验', gaps: [] }
  const gaps = [
    plan.totalTimes < least.times && `每月服务 ${plan.totalTimes} 次，少于 ${least.times} 次`,
    plan.totalHours < least.hours && `每月服务 ${plan.totalHours} 小时，少于 ${least.hours} 小时`,
  ].filter((gap) => gap !== false)
  const note = least.times
    ? `该失能等级每月服务应不少于 ${least.times} 次、${least.hours} 小时`
    : '该等级没有最低服务量要求'
  return { ok: gaps.length === 0, note, gaps }
}
