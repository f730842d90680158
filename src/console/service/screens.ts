export { AdminHqSupportScreen, AdminSupportScreen } from './desk/desk-screen'
