export { PayResultScreen as default } from '@/family/orders/pay/pay-result-screen'
