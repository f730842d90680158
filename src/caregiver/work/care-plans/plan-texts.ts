import { type CarePlan, planHours } from '@/domain/care-plans/care-plan'

export const progressLine = (plan: CarePlan) =>
  [
    `已完成 ${plan.executedTimes}/${plan.totalTimes} 次`,
    `${planHours(plan.executedHours)}/${planHours(plan.totalHours)} 小时`,
    `${plan.progressRate}%`,
  ].join(' · ')
