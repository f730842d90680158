export { cockpit } from './cockpit'
export { dataHub } from './data-hub'
export { statistics } from './statistics'
