export { brand } from './brand'
export { env } from './env'
