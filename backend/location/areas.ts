export { lookups } from './lookups'
export { reports } from './reports'
