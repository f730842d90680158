export { AdminQuality } from './quality-screen'
