export { addresses } from './addresses'
export { familyElders } from './elders'
