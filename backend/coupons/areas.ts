export { couponDesk } from './coupon-desk'
export { coupons } from './coupons'
