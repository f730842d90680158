export { AdminCaregiverDetailScreen } from './detail/caregiver-detail-screen'
export { AdminCaregiversScreen } from './list/caregivers-screen'
export { AdminReviewScreen } from './workbench/workbench-screen'
