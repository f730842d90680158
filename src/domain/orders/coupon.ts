/** A coupon that a family holds. Amounts are in yuan. */
export interface FamilyCoupon {
  id: number
  title: string
  amount: number
  status: 'unused' | 'used' | 'expired'
  /** When the coupon expires; one without it never does. */
  expire_at?: string
}

/** What families can claim coupons from. */
export interface CouponTemplate {
  id: number
  title: string
  amount: number
  /** The least that an order must cost; 0 for any. */
  minAmount: number
  /** How many days a claimed coupon is valid; without them it is until `expireAt`, or for good. */
  validDays: number | null
  expireAt?: string
  /** How many there are; 0 for any number. */
  totalQty: number
  receivedQty: number
  perUserLimit: number
}
