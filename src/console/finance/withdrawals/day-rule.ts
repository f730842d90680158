import type { FormErrors } from '@/core/form/use-form'

/** On which days caregivers may ask for their money: weekdays from Monday, or days of the month. */
export type DayRule = { mode: 'anytime' | 'weekly' | 'monthly_days'; days: number[] }

export const MOST_MONTHLY_DAYS = 5

/** The days that mean something in the mode, each once and in order. */
export function cleanRule({ mode, days }: DayRule): DayRule {
  const last = mode === 'weekly' ? 7 : 28
  const sound = days.filter((day) => Number.isInteger(day) && day >= 1 && day <= last)
  return { mode, days: [...new Set(sound)].sort((a, b) => a - b) }
}

export const storedRule = ({ mode, days }: { mode?: unknown; days?: unknown }) =>
  cleanRule({
    mode: mode === 'weekly' || mode === 'monthly_days' ? mode : 'anytime',
    days: Array.isArray(days) ? days.map(Number) : [],
  })

const NO_DAY = {
  anytime: undefined,
  weekly: '每周固定日期模式下请至少选择一个提现日（周一至周日）',
  monthly_days: '按月固定日期模式下请至少选择一个提现日期（1-28 号）',
}

export const ruleErrors = (rule: DayRule): FormErrors<DayRule> =>
  cleanRule(rule).days.length > 0 ? {} : { days: NO_DAY[rule.mode] }
