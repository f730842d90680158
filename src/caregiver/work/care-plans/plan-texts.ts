import { safeNumber } from '@/core/format/safe'
import { type CarePlan, type CarePlanItem, planLevelText } from '@/domain/care-plans/care-plan'

export function elderLine({ elderLevel, elderAge }: Pick<CarePlan, 'elderLevel' | 'elderAge'>) {
  const level = elderLevel == null ? '失能等级待评估' : planLevelText(elderLevel)
  return elderAge == null ? level : `${level} · ${elderAge}岁`
}

const hours = (value: number) => safeNumber(value).toFixed(1)

export const progressLine = (plan: CarePlan) =>
  [
    `已完成 ${plan.executedTimes}/${plan.totalTimes} 次`,
    `${hours(plan.executedHours)}/${hours(plan.totalHours)} 小时`,
    `${plan.progressRate}%`,
  ].join(' · ')

export const itemLine = ({ serviceName, freqPerWeek, durationMinutes, notes }: CarePlanItem) =>
  `· ${serviceName}：每周 ${freqPerWeek} 次，单次 ${durationMinutes} 分钟${notes ? `（${notes}）` : ''}`
