export { coupons } from './coupons'
