export { speech } from './speech'
