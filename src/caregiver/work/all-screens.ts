// One script for the caregiver's work: `work-screens` loads it.
export { CgFaceVerifyScreen } from '../verify/face-verify-screen'
export { NewOrderVoiceListener } from './announcer/new-order-voice-listener'
export { CgAppointmentsScreen } from './appointments/appointments-screen'
export { CgDispatchScreen } from './dispatch/dispatch-screen'
export { CgGrabHallScreen } from './grab-hall/grab-hall-screen'
export { CgHallScreen } from './hall/hall-screen'
export { CgNotificationsScreen } from './notifications/notifications-screen'
