import type { WithdrawRule } from '@/caregiver/work/earnings/earnings-records'
import { Refusal } from '../../core/answer'
import { DAY, localDate } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { collection, type Db, type Row } from '../../core/store'

type Rule = Pick<WithdrawRule, 'mode' | 'days'>

/** One record, once finance has set a rule. */
const rules = collection<Row & Rule>('withdraw_rule')

/** The rule, with what it means for the day that it is in China. */
export function withdrawRule(db: Db, now: number): WithdrawRule {
  const { mode = 'anytime', days = [] } = db(rules).get(1) ?? {}
  if (mode === 'anytime') return { mode, days, canWithdrawToday: true, nextAvailableDate: null }
  const month = Array.from({ length: 32 }, (_, ahead) => localDate(now + ahead * DAY))
  const next = month.find((text) => {
    const date = new Date(text)
    return days.includes(mode === 'weekly' ? date.getUTCDay() || 7 : date.getUTCDate())
  })
  return { mode, days, canWithdrawToday: next === month[0], nextAvailableDate: next ?? null }
}

/** Sets the rule for withdrawals to come: requests that were made already are not touched. */
export function setWithdrawRule({ db }: Scene, rule: { mode?: unknown; days?: unknown }) {
  const { mode } = rule
  const sent: number[] = mode !== 'anytime' && Array.isArray(rule.days) ? rule.days : []
  const days = [...new Set(sent)].sort((a, b) => a - b)
  const [last, most] = mode === 'weekly' ? [7, 7] : [28, 5]
  const areDays = days.every((day) => Number.isInteger(day) && day >= 1 && day <= last)
  const isFixed = mode === 'weekly' || mode === 'monthly_days'
  if (mode !== 'anytime' && !(isFixed && areDays && days.length >= 1 && days.length <= most)) {
    const isTooMany = areDays && days.length > most
    const text = isTooMany ? `提现日期最多选 ${most} 个，请先取消多余的日期` : '提现日期规则不正确'
    throw new Refusal(400, 'BAD_RULE', text)
  }
  db(rules).put({ id: 1, mode, days })
  return { mode, days }
}
