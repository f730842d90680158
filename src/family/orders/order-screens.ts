// One script for following an order: the list, the detail and the notices.

export { NotificationsPage } from './notifications/notifications-page'
export { FamilyOrderDetailScreen } from './order-detail/order-detail-screen'
export { OrdersPage } from './orders-tab/orders-page'
