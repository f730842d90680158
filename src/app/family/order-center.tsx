export { FamilyOrderCenterScreen as default } from '@/family/orders/order-center/order-center-screen'
