export { regionInstances } from './instances'
export { organisation } from './organisation'
