import { queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import { safeNumber, safeObject } from '@/core/format/safe'

interface AccountCounts {
  pendingReviewCount?: number
  couponCount?: number
}

/** What waits for the family, as its menus tell it. */
export const accountCounts = queryOptions({
  queryKey: ['account-counts'],
  async queryFn() {
    const counts = safeObject(await api<AccountCounts | null>('/api/v1/family/me'))
    return {
      reviews: safeNumber(counts.pendingReviewCount),
      coupons: safeNumber(counts.couponCount),
    }
  },
})
