export { carePlans } from './care-plans'
