import { ALL, decimalOf, isWholeBetween, parseNumber } from '@/console/kit'
import type { StatusEntry } from '@/core/status/status'
import type { Tone } from '@/core/ui/theme'
import { type CarePlanStatus, PLAN_STATUS_LABEL } from '@/domain/care-plans/care-plan'
import { curMonthStr } from '@/domain/care-plans/plan-month'
import type { ElderRow } from '../archives/archive-types'
import type { Objection } from '../conclusion'
import type {
  CarePlanComplianceRules,
  LevelRule,
  PlanContent,
  PlanDetail,
  Threshold,
} from './plan-types'

const STATUS_TONE: Record<CarePlanStatus, Tone> = {
  draft: 'muted',
  pending_confirm: 'warning',
  confirmed: 'success',
  executing: 'info',
  completed: 'success',
  rejected: 'danger',
}

export const statusBadge = (status: string): StatusEntry => ({
  text: PLAN_STATUS_LABEL[status as CarePlanStatus] ?? status,
  tone: STATUS_TONE[status as CarePlanStatus] ?? 'muted',
})

export const STATUS_CHOICES = [
  { ...ALL, label: '全部状态' },
  ...['pending_confirm', 'confirmed', 'executing', 'completed'].map((key) => ({
    key,
    label: statusBadge(key).text,
  })),
]

export const EMPTY_ROW = { serviceName: '', freqPerWeek: '', durationMinutes: '', notes: '' }

export type PlanValues = {
  /** Of the plan that is adjusted. */
  version?: string
  elder?: Pick<ElderRow, 'id' | 'name' | 'disability_level'>
  month: string
  rows: (typeof EMPTY_ROW)[]
  remark: string
}

export function planStart(plan?: PlanDetail): PlanValues {
  if (!plan) return { month: curMonthStr(), rows: [EMPTY_ROW], remark: '' }
  return {
    version: String(plan.version),
    elder: {
      id: plan.elderId,
      name: plan.elderName ?? '',
      disability_level: plan.elderLevel ?? null,
    },
    month: plan.planMonth,
    rows: plan.items.map((item) => ({
      serviceName: item.serviceName,
      freqPerWeek: String(item.freqPerWeek),
      durationMinutes: String(item.durationMinutes),
      notes: item.notes ?? '',
    })),
    remark: plan.remark ?? '',
  }
}

/** The rows that are in use: those that have a name. */
const namedRows = ({ rows }: PlanValues) =>
  rows
    .map((row) => ({ ...row, serviceName: row.serviceName.trim() }))
    .filter((row) => row.serviceName)

export const isMonth = (text: string) => /^\d{4}-\d{2}$/.test(text)

/** The services that a text may have meant, the likeliest first. */
export function servicesLike(text: string, names: string[]) {
  const shared = (name: string) => [...text].filter((letter) => name.includes(letter)).length
  return names
    .filter((name) => shared(name) >= Math.min(2, text.length))
    .sort((a, b) => shared(b) - shared(a) || a.length - b.length)
    .slice(0, 3)
}

export function planObjection(values: PlanValues): Objection | undefined {
  if (!values.elder) return ['请选择老人', '制定/调整计划需先选择老人档案']
  if (!isMonth(values.month)) return ['月份格式不正确', '请使用 YYYY-MM，如 2026-06']
  const rows = namedRows(values)
  if (rows.length === 0) return ['至少一项服务', '请填写至少一个服务项目安排']
  for (const { serviceName, freqPerWeek, durationMinutes } of rows) {
    if (!isWholeBetween(freqPerWeek, 1, 21)) {
      return ['频次不正确', `${serviceName}：每周频次需为 1-21 的整数`]
    }
    if (!isWholeBetween(durationMinutes, 15, 1440)) {
      return ['时长不正确', `${serviceName}：单次时长需为 15-1440 分钟`]
    }
  }
}

export const planContent = (values: PlanValues): PlanContent => ({
  items: namedRows(values).map((row) => ({
    ...row,
    freqPerWeek: Number(row.freqPerWeek),
    durationMinutes: Number(row.durationMinutes),
  })),
  remark: values.remark,
})

export const THRESHOLDS: [Threshold, string][] = [
  ['minMonthlyHours', '月最低小时'],
  ['minMonthlyTimes', '月最低次数'],
  ['minWeeklyTimes', '每周最低次数'],
  ['minSessionMinutes', '单次最低分钟'],
]

/** The thresholds by "level.field", and the version. They are texts, or "1." would lose its point. */
export type RulesForm = Record<string, string>

const textOf = (threshold: number | undefined) => String(threshold ?? '')

export const formOfRules = ({ levels = {}, version = '' }: CarePlanComplianceRules): RulesForm =>
  Object.fromEntries([
    ['version', version],
    ...Object.entries(levels).flatMap(([level, rule]) =>
      THRESHOLDS.map(([field]) => [`${level}.${field}`, textOf(rule[field])]),
    ),
  ])

/** What a threshold's field keeps: digits, and the first decimal point. */
export function thresholdText(typed: string) {
  const [whole, ...rest] = decimalOf(typed).split('.')
  return rest.length > 0 ? `${whole}.${rest.join('')}` : (whole ?? '')
}

export const thresholdOf = (text: string) => parseNumber(text) || 0

export const editedLevels = (levels: Record<string, LevelRule>, form: RulesForm) =>
  Object.fromEntries(
    Object.entries(levels).map(([level, rule]) => {
      const typed = THRESHOLDS.flatMap(([field]) => {
        const text = form[`${level}.${field}`] ?? ''
        return text === textOf(rule[field]) ? [] : [[field, thresholdOf(text)]]
      })
      return [level, { ...rule, ...Object.fromEntries(typed) }]
    }),
  )
