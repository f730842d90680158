export { HkProvidersScreen } from './providers/providers-screen'
export { AdminHkStaffScreen } from './staff/staff-screen'
