export { presence } from './presence'
export { push } from './push'
