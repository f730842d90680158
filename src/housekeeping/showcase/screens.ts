export { FamilyHkStaffDetailScreen } from './staff-detail-screen'
export { FamilyHkStaffScreen } from './staff-screen'
