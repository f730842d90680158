export { AdminEldersScreen } from './archives/archives-screen'
export { AdminAssessmentsScreen } from './assessments/assessments-screen'
export { AdminCarePlansScreen } from './care-plans/care-plans-screen'
