export { FamilyBenefitsScreen as default } from '@/family/orders/order-center/benefits-screen'
