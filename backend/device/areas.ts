export { playHeartbeat, presence } from './presence'
export { push } from './push'
