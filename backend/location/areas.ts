export { locationService } from './location-service'
export { lookups } from './lookups'
export { reports } from './reports'
