export { carePlans } from './care-plans'
export { familyPlans } from './family-plans'
export { planDesk } from './plan-desk'
