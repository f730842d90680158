export { FamilyCouponsScreen as default } from '@/family/orders/coupons/coupons-screen'
