export { carePlans } from './care-plans'
export { familyPlans } from './family-plans'
export { adjustPlan, issuePlan } from './planner'
