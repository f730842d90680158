/** A coupon that a family holds. Amounts are in yuan. */
export interface FamilyCoupon {
  id: number
  title: string
  amount: number
  status: 'unused' | 'used' | 'expired'
  /** None for good. */
  expire_at?: string
}

/** What families can claim coupons from. */
export interface CouponTemplate {
  id: number
  title: string
  amount: number
  /** The least that an order must cost; 0 for any. */
  minAmount: number
  /** A claimed coupon is valid for so many days; without them until `expireAt`, or for good. */
  validDays: number | null
  expireAt?: string
  /** 0 for any number. */
  totalQty: number
  receivedQty: number
  perUserLimit: number
}
