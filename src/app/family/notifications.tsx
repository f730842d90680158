export { FamilyNotificationsScreen as default } from '@/family/orders/notifications/notifications-screen'
