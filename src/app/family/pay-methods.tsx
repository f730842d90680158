export { FamilyPayMethodsScreen as default } from '@/family/orders/pay-methods/pay-methods-screen'
