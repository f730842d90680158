import { fmtDateTime } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'
import type { LivenessReviewRecord } from './recheck-types'

const ACTION_LABELS = new Map([
  ['blink', '眨眼'],
  ['nod', '上下点头'],
  ['shake', '左右摇头'],
  ['open_mouth', '张嘴'],
])

export const ALL_ACTIONS = [...ACTION_LABELS.keys()]

export const actionLabel = (key: string) => ACTION_LABELS.get(key) ?? key

export const hasVideo = (record: LivenessReviewRecord) => !!(record.video_key || record.videoUrl)

export function deriveState(record?: LivenessReviewRecord): string {
  if (!record) return 'machine_review'
  if (record.review_state) return record.review_state
  if (record.review_status === 'approved') return 'approved'
  if (record.review_status === 'rejected') return record.reviewed_by ? 'rejected' : 'machine_failed'
  if (!hasVideo(record)) return 'not_collected'
  if (record.review_status === 'pending') return 'pending'
  return record.status === 'failed' ? 'machine_failed' : 'machine_review'
}

export type ReviewTab = 'pending' | 'reviewed'

/** The states that are listed. What was never recorded or failed the automatic check is not. */
const LISTED = new Map<string, { tab: ReviewTab; pill: StatusEntry }>([
  ['machine_review', { tab: 'pending', pill: { text: '待机审', tone: 'muted' } }],
  ['pending', { tab: 'pending', pill: { text: '待人工审核', tone: 'warning' } }],
  ['approved', { tab: 'reviewed', pill: { text: '审核通过', tone: 'success' } }],
  ['rejected', { tab: 'reviewed', pill: { text: '已驳回', tone: 'danger' } }],
])

export const listingOf = (record: LivenessReviewRecord) => LISTED.get(deriveState(record))

export const submissionLine = (record: LivenessReviewRecord) =>
  [
    `提交于 ${fmtDateTime(record.updated_at)}`,
    record.review_status === 'rejected' &&
      record.review_reason &&
      `驳回理由：${record.review_reason}`,
    record.machine_reason && `机检未通过：${record.machine_reason}`,
  ]
    .filter(Boolean)
    .join(' ｜ ')
