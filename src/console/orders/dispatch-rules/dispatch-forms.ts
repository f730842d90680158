import { isWholeBetween, parseNumber } from '@/console/kit'
import type { Versioned } from '@/core/api/api'
import type { FormErrors } from '@/core/form/use-form'
import { safeNumber } from '@/core/format/safe'
import type { DispatchRules, DispatchSchedule } from '../order-types'

export const formOfRules = (rules: Versioned<Partial<DispatchRules>>) => ({
  version: rules.version,
  radius: String(safeNumber(rules.dispatchRadiusKm) || 10),
  checksCerts: rules.qualificationCheck !== false,
})

export type RulesForm = ReturnType<typeof formOfRules>

/** What is saved. The backend judges the radius: what is no number goes as 0, which it refuses. */
export const rulesBody = (form: RulesForm): DispatchRules => ({
  dispatchRadiusKm: parseNumber(form.radius) || 0,
  qualificationCheck: form.checksCerts,
})

export const formOfSchedule = (schedule: Versioned<Partial<DispatchSchedule>>) => ({
  version: schedule.version,
  count: String(schedule.push_count ?? 3),
  minutes: String(schedule.push_timeout_min ?? 5),
  isAutomatic: schedule.auto_dispatch_enabled !== false,
})

export type ScheduleForm = ReturnType<typeof formOfSchedule>

export const scheduleErrors = ({ count, minutes }: ScheduleForm): FormErrors<ScheduleForm> => ({
  count: isWholeBetween(count, 1, 10) ? undefined : '推送人数需为 1~10 的整数',
  minutes: isWholeBetween(minutes, 1, 120) ? undefined : '超时时限需为 1~120 的分钟整数',
})

export const scheduleBody = (form: ScheduleForm): DispatchSchedule => ({
  push_count: Number(parseNumber(form.count)),
  push_timeout_min: Number(parseNumber(form.minutes)),
  auto_dispatch_enabled: form.isAutomatic,
})
