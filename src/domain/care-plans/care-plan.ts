import type { StatusEntry } from '@/core/status/status'

/** What an elder is to get in one month. The platform draws it up, the family signs it. */
export interface CarePlan {
  id: number
  elderName?: string
  /** The level of disability, 0 to 5. */
  elderLevel?: number | null
  elderAge?: number | null
  /** "YYYY-MM" */
  planMonth: string
  version: number
  /** A key of `CARE_PLAN_STATUS`. */
  status: string
  items: CarePlanItem[]
  totalTimes: number
  totalHours: number
  executedTimes: number
  executedHours: number
  /** In percent; more than 100 when more was done than planned. */
  progressRate: number
  createdByName?: string | null
}

export interface CarePlanItem {
  id: number
  serviceName: string
  freqPerWeek: number
  durationMinutes: number
  notes?: string | null
}

/** In the family's words. */
const CARE_PLAN_STATUS = {
  draft: { text: '草稿', tone: 'muted' },
  pending_confirm: { text: '待我确认', tone: 'warning' },
  confirmed: { text: '已确认', tone: 'brand' },
  executing: { text: '执行中', tone: 'info' },
  completed: { text: '已完成', tone: 'neutral' },
  rejected: { text: '已驳回', tone: 'danger' },
} as const satisfies Record<string, StatusEntry>

export type CarePlanStatus = keyof typeof CARE_PLAN_STATUS

export const planStatusMeta = (status?: string | null): StatusEntry =>
  CARE_PLAN_STATUS[status as CarePlanStatus] ?? CARE_PLAN_STATUS.draft

/** Plans word the levels in their own way, not as assessments do. */
const PLAN_LEVEL_LABEL: Record<string, string> = {
  0: '能力完好',
  1: '轻度失能',
  2: '中度失能',
  3: '重度失能Ⅰ',
  4: '重度失能Ⅱ',
  5: '重度失能Ⅲ',
}

export const planLevelText = (level?: number | string | null) =>
  level == null ? '待评估' : (PLAN_LEVEL_LABEL[level] ?? `失能等级${level}`)
