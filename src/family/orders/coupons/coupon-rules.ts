import { fmtDate, fmtMoney, momentOf } from '@/core/format/format'
import type { CouponTemplate, FamilyCoupon } from '@/domain/orders/coupon'

/** What a family has to know before it counts on a coupon. */
export const NOT_YET = '优惠券暂时还不能在下单时抵扣'

export const COUPON_TABS = [
  { key: 'usable', label: '可用' },
  { key: 'used', label: '已使用' },
  { key: 'expired', label: '已过期' },
] as const

export type CouponTab = (typeof COUPON_TABS)[number]['key']

/** The tab on which a coupon stands now; none when its status is unknown. */
export function tabOf({ status, expire_at }: FamilyCoupon, now: number): CouponTab | undefined {
  if (status === 'used') return 'used'
  // A coupon without a readable date stays valid.
  const isPast = momentOf(expire_at ?? '') < now
  if (status === 'expired' || isPast) return 'expired'
  return status === 'unused' ? 'usable' : undefined
}

/** What stands on a coupon that can be claimed. */
export function offerOf(template: Partial<CouponTemplate>) {
  const { minAmount = 0, validDays, expireAt, totalQty = 0, receivedQty = 0 } = template
  const left = totalQty > 0 ? `${Math.max(0, totalQty - receivedQty)} 张` : '不限量'
  return {
    condition: minAmount > 0 ? `满${fmtMoney(minAmount)}可用` : '无门槛',
    validity: validDays
      ? `领取后 ${validDays} 天内有效`
      : expireAt
        ? `有效期至 ${fmtDate(expireAt)}`
        : '长期有效',
    quantity: `剩余 ${left} · 限领 ${template.perUserLimit ?? 1} 张`,
  }
}
