import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import { safeNumber } from '@/core/format/safe'

interface AccountCounts {
  pendingReviewCount?: number
  couponCount?: number
}

/** What waits for the family, as its menus tell it. */
export const accountCounts = queryOptions({
  queryKey: ['account-counts'],
  async queryFn() {
    const counts = await read<AccountCounts>('/api/v1/family/me')
    return {
      reviews: safeNumber(counts.pendingReviewCount),
      coupons: safeNumber(counts.couponCount),
    }
  },
})
