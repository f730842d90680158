export { AdminDispatchRules } from './dispatch-rules/dispatch-rules-screen'
export { AdminOrderDetailScreen } from './order-detail/order-detail-screen'
export { AdminOrdersScreen } from './order-list/orders-screen'
