import { fmtDateTime } from '@/core/format/format'
import { entryIn } from '@/core/format/safe'

/** How a call went. Its tone is one that the dark card has as well. */
export interface CallOutcome {
  label: string
  tone: 'brand' | 'danger' | 'warning' | 'muted'
  icon: 'phone' | 'phone-slash'
}

const TALKED = { tone: 'brand', icon: 'phone' } as const

const OF_ANY_CALL = {
  connected: { label: '通话中', ...TALKED },
  missed: { label: '未接听', tone: 'danger', icon: 'phone-slash' },
  rejected: { label: '已拒接', tone: 'warning', icon: 'phone-slash' },
  pending: { label: '等待接听', tone: 'muted', icon: 'phone' },
} as const satisfies Record<string, CallOutcome>

export const CALL_RECORD_STATUS = { ...OF_ANY_CALL, completed: { label: '已通话', ...TALKED } }
export const PRIVACY_RECORD_STATUS = { ...OF_ANY_CALL, ended: { label: '已结束', ...TALKED } }

export const outcomeOf = (table: Record<string, CallOutcome>, status: string): CallOutcome =>
  entryIn(table, status) ?? OF_ANY_CALL.pending

export const sideName = (type: string) => (type === 'family' ? '家属' : '护理员')

export function maskX(xNumber: string | null | undefined): string {
  const text = String(xNumber ?? '')
  if (!text) return '—'
  return text.length <= 7 ? text : `${text.slice(0, 3)}****${text.slice(-4)}`
}

/** Writes a talk's length as "1分5秒"; empty for a call in which nobody talked. */
export function talkTime(duration: number | null): string {
  if (duration === null || !Number.isFinite(duration) || duration <= 0) return ''
  const minutes = Math.floor(duration / 60)
  return `${minutes ? `${minutes}分` : ''}${Math.floor(duration % 60)}秒`
}

/** Writes when a call began; empty for what is no time. */
export function startText(startTime: string | undefined): string {
  const text = fmtDateTime(startTime)
  return /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text) ? text : ''
}
