export { FamilyOrderPayScreen as default } from '@/family/orders/pay/order-pay-screen'
