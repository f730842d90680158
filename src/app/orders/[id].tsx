export { FamilyOrderDetail as default } from '@/family/orders/order-detail/order-detail-route'
