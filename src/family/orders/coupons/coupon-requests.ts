import { api } from '@/core/api/api'
import { safeArray, safeCall } from '@/core/format/safe'
import type { CouponTemplate, FamilyCoupon } from '@/domain/orders/coupon'

export const familyCoupons = {
  queryKey: ['coupons'],
  queryFn: async () =>
    safeArray(await safeCall(() => api<FamilyCoupon[] | null>('/api/v1/family/coupons'))),
}

export const claimableCoupons = {
  queryKey: ['coupons', 'claimable'],
  queryFn: async () =>
    safeArray(
      await safeCall(() =>
        api<CouponTemplate[] | null>('/api/v1/family/coupon-templates/claimable'),
      ),
    ),
  // Whoever opens them again waits for what is left now.
  gcTime: 0,
}

export const claimCoupon = (templateId: number) =>
  api('/api/v1/family/coupons/claim', { method: 'POST', body: { templateId } })
