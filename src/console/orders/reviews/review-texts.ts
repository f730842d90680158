import { safeArray } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import type { ModeratedReview } from './review-types'

const LEVELS = new Map<string | undefined, StatusEntry>([
  ['good', { text: '好评', tone: 'success' }],
  ['medium', { text: '中评', tone: 'warning' }],
  ['bad', { text: '差评', tone: 'danger' }],
])

const STATUSES = new Map<string, StatusEntry>([
  ['approved', { text: '已通过', tone: 'success' }],
  ['pending', { text: '待审核', tone: 'warning' }],
  ['rejected', { text: '已驳回', tone: 'danger' }],
])

export const isService = ({ review_type }: ModeratedReview) => review_type === 'service'

export const reviewerOf = ({ is_anonymous, user_name }: ModeratedReview) =>
  is_anonymous ? '匿名用户' : user_name || '用户'

export const starsOf = (review: ModeratedReview) =>
  (isService(review) ? review.caregiver_star : review.star) ?? 0

/** The name of a level; nothing for one that has none. */
export const levelOf = ({ level }: ModeratedReview) => LEVELS.get(level)

export const statusOf = (status: string): StatusEntry =>
  STATUSES.get(status) ?? { text: status, tone: 'danger' }

export function serviceLine({ caregiver_name, service_item_names }: ModeratedReview) {
  const items = safeArray(service_item_names).join('、')
  return `护理员：${caregiver_name || '未分配'}${items && ` · 服务项：${items}`}`
}
