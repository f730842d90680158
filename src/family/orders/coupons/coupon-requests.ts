import { readList, write } from '@/core/api/request'
import type { CouponTemplate, FamilyCoupon } from '@/domain/orders/coupon'

export const familyCoupons = {
  queryKey: ['coupons'],
  queryFn: () => readList<FamilyCoupon>('/api/v1/family/coupons'),
}

export const claimableCoupons = {
  queryKey: ['coupons', 'claimable'],
  queryFn: () => readList<CouponTemplate>('/api/v1/family/coupon-templates/claimable'),
  // The coupons are read anew at each visit, which shows what is left now.
  gcTime: 0,
}

export const claimCoupon = (templateId: number) =>
  write('/api/v1/family/coupons/claim', { body: { templateId } })
