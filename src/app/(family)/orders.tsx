export { FamilyOrdersScreen as default } from '@/family/orders/orders-tab/orders-screen'
