export { cashier } from './cashier'
export { invoices } from './invoice-headers'
export { savedPayMethods } from './pay-methods'
export { payment } from './payments'
