export { regionInstances } from './instances'
export { operators } from './operators'
export { organisation } from './organisation'
