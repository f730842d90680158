import type { StatusEntry } from '@/core/status/status'

/** Where a review stands that ends with approval or rejection. */
export const REVIEW_STATUS = {
  pending: { text: '待审核', tone: 'warning' },
  approved: { text: '已通过', tone: 'success' },
  rejected: { text: '已驳回', tone: 'danger' },
} as const satisfies Record<string, StatusEntry>
