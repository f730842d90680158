export { testDataReset } from './reset'
