// One script for a caregiver's day: finding an order and serving it. Her other screens are side screens.

export { CgOrdersScreen } from './account/orders/orders-screen'
export { NewOrderVoiceListener } from './work/announcer/new-order-voice-listener'
export { CgAppointmentsScreen } from './work/appointments/appointments-screen'
export { CgDispatchScreen } from './work/dispatch/dispatch-screen'
export { CgGrabHallScreen } from './work/grab-hall/grab-hall-screen'
export { CgHallScreen } from './work/hall/hall-screen'
export { CgNotificationsScreen } from './work/notifications/notifications-screen'
export { CgMapScreen } from './work/orders-map/map-screen'
export { leavingNote } from './work/trip/leaving-note'
export { CgOrderExecuteScreen } from './work/trip/trip-screen'
