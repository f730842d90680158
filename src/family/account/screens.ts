// One script for the family's own pages.
export { FamilyBenefitsScreen } from '../orders/order-center/benefits-screen'
export { FamilyOrderCenterScreen } from '../orders/order-center/order-center-screen'
export { FamilyPayContractScreen } from '../orders/pay-methods/pay-contract-screen'
export { FamilyArchiveScreen } from './menus/archive-screen'
export { FamilyServiceSupportScreen } from './menus/service-support-screen'
export { FamilyProfileScreen } from './profile/profile-screen'
