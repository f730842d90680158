import type {
  Compliance,
  LevelRule,
  PlanContent,
  Threshold,
} from '@/console/elders/care-plans/plan-types'
import { Refusal } from '../core/answer'
import type { Fields } from '../core/body'
import { pick } from '../core/pick'
import { collection, type Db, type Row } from '../core/store'
import { versionOf } from '../core/versions'
import { plannedTotals } from './plan-record'

/** One for each level of disability. */
type Rule = Row & Required<LevelRule> & { level: number }

const rules = collection<Rule>('care_plan_rules')

/** Examples: the medical insurance has the last word. */
const FIRST_RULES = [
  ['能力完好', 0, 0, 0, 0],
  ['轻度失能', 4, 4, 1, 15],
  ['中度失能', 10, 8, 2, 20],
  ['重度失能Ⅰ', 16, 12, 3, 30],
  ['重度失能Ⅱ', 22, 16, 4, 30],
  ['重度失能Ⅲ', 30, 20, 5, 45],
] as const

export function seedRules(db: Db) {
  for (const [level, [label, hours, times, weekly, minutes]] of FIRST_RULES.entries()) {
    db(rules).insert({
      level,
      label,
      minMonthlyHours: hours,
      minMonthlyTimes: times,
      minWeeklyTimes: weekly,
      minSessionMinutes: minutes,
    })
  }
}

export const levelLabel = (level: number | null) => FIRST_RULES[level ?? -1]?.[0]

const CHECKS: { field: Threshold; label: string; unit: string }[] = [
  { field: 'minMonthlyHours', label: '月服务时长', unit: '小时' },
  { field: 'minMonthlyTimes', label: '月服务次数', unit: '次' },
  { field: 'minWeeklyTimes', label: '每周服务次数', unit: '次' },
  { field: 'minSessionMinutes', label: '单次最短时长', unit: '分钟' },
]

export function readRules(db: Db) {
  const levels = Object.fromEntries(
    db(rules)
      .list()
      .map((rule) => [rule.level, pick(rule, ['label', ...CHECKS.map(({ field }) => field)])]),
  )
  return { levels, version: versionOf(levels) }
}

/** A level or a threshold that is not sent stays as it is. */
export function saveRules(db: Db, levels: unknown) {
  if (typeof levels !== 'object' || levels === null) throw badRule('请填写合规规则')
  for (const [key, sent] of Object.entries(levels as Record<string, Fields | null>)) {
    const rule = db(rules).find(({ level }) => String(level) === key)
    if (!rule) throw badRule('失能等级需为 0-5 级')
    for (const { field, label } of CHECKS) {
      const value = sent?.[field] ?? rule[field]
      if (typeof value !== 'number' || !(value >= 0 && value < 10_000)) {
        throw badRule(`等级 ${key} 的${label}需为 0-9999 的数字`)
      }
      db(rules).update(rule.id, { [field]: value })
    }
  }
}

const badRule = (message: string) => new Refusal(400, 'BAD_RULE', message)

type Judged = PlanContent & { planMonth: string }

/** Judges a plan by the rules of today. */
export function judge(db: Db, plan: Judged, level: number | null): Compliance {
  const rule = level === null ? undefined : db(rules).find({ level })
  if (!rule) {
    return { ok: null, note: '老人尚无正式评估结论，本版本未作校验', checks: [], gaps: [] }
  }
  const { hours, times } = plannedTotals(plan)
  const figures = {
    minMonthlyHours: hours,
    minMonthlyTimes: times,
    minWeeklyTimes: plan.items.reduce((sum, { freqPerWeek }) => sum + freqPerWeek, 0),
    minSessionMinutes: Math.min(...plan.items.map(({ durationMinutes }) => durationMinutes)),
  }
  const checks = CHECKS.map(({ field, label, unit }) => {
    const short = Math.round((rule[field] - figures[field]) * 100) / 100
    const gap = short > 0 ? `低于 ${rule[field]} ${unit}（差 ${short} ${unit}）` : undefined
    return { label, value: `${figures[field]} ${unit}`, ok: !gap, gap }
  })
  return {
    ok: checks.every(({ ok }) => ok),
    note: `按${rule.label}的规则校验，以当地医保政策为准`,
    checks,
    gaps: checks.flatMap(({ label, value, gap }) => (gap ? `${label} ${value}，${gap}` : [])),
  }
}

/** Refuses a plan that falls short. */
export function requireCompliance(db: Db, plan: Judged, level: number | null): Compliance {
  const verdict = judge(db, plan, level)
  if (verdict.ok !== false) return verdict
  const message = `计划未达到${levelLabel(level)}的最低要求：${verdict.gaps?.join('；')}`
  throw new Refusal(400, 'BELOW_THRESHOLDS', message)
}
