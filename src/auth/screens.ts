export { CgAgreementsScreen } from './agreements/cg-agreements-screen'
export {
  CgBindPhoneScreen,
  CgChangePhoneScreen,
  FamilyBindPhoneScreen,
  FamilyChangePhoneScreen,
} from './phone-bind/phone-screens'
export { ScanLoginScreen } from './scan-login/scan-login-screen'
