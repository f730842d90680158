export { env } from './env'
