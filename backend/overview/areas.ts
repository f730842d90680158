export { attribution } from './attribution'
export { cityStatus } from './city-status'
export { overview } from './overview'
