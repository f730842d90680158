import { centsToYuan, yuanToCents } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'

import type { CaregiverOrder } from '../caregiver-order'

export interface ReportEntry {
  name: string
  completed: boolean
  /** Required while the item is not completed. */
  incompleteReason: string
}

export interface ReportedItem {
  name: string
  completed: boolean
  reason?: string
}

/** One entry per item: as it was saved, else done. */
export function reportFor(names: string[], saved: unknown): ReportEntry[] {
  const entries = safeArray<Partial<ReportEntry> | null>(saved)
  return names.map((name, at) => {
    const entry = entries[at]
    return entry?.name === name && entry.completed === false
      ? { name, completed: false, incompleteReason: String(entry.incompleteReason ?? '') }
      : { name, completed: true, incompleteReason: '' }
  })
}

/** Why the report cannot be sent. */
export function reportProblem(entries: ReportEntry[]) {
  if (entries.length === 0) return '服务子项目尚未加载完成，请稍后重试'
  const isUnexplained = entries.some((one) => !one.completed && !one.incompleteReason.trim())
  return isUnexplained ? '未完成的项目必须填写原因' : undefined
}

/** What is left of her income when all that was not done is paid back; nothing when all was done. */
export function incomeLeft(
  { estimatedIncome, undone_costs }: CaregiverOrder,
  entries: ReportEntry[],
) {
  if (!undone_costs || entries.every(({ completed }) => completed)) return undefined
  const costs = entries.map(({ completed }, at) => (completed ? 0 : yuanToCents(undone_costs[at])))
  const left = costs.reduce((rest, cost) => rest - cost, yuanToCents(estimatedIncome))
  return centsToYuan(Math.max(0, left))
}

export const completionReport = (entries: ReportEntry[]): ReportedItem[] =>
  entries.map(({ name, completed, incompleteReason }) => ({
    name,
    completed,
    reason: incompleteReason.trim() || undefined,
  }))
