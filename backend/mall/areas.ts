export { cart } from './cart'
export { products } from './products'
