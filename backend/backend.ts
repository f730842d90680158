import { agreements } from './auth/agreements'
import { basicProfile } from './auth/basic-profile'
import { captcha } from './auth/captcha'
import { consoleLogin } from './auth/console-login'
import { deletion } from './auth/deletion'
import { login } from './auth/login'
import { outsideLogin } from './auth/outside-login/outside-login'
import { passwordReset } from './auth/password-reset'
import { phone } from './auth/phone'
import { qrLogin } from './auth/qr-login'
import { session } from './auth/session'
import { sms } from './auth/sms'
import { carePlans } from './care-plans/care-plans'
import { behaviorScore } from './caregiver/behavior-score'
import { careWorkersArea } from './caregiver/care-workers'
import { hall } from './caregiver/hall'
import { listenRules } from './caregiver/listen-rules'
import { earnings } from './caregiver/money/earnings'
import { setWithdrawRule } from './caregiver/money/withdraw-rule'
import { decideWithdrawal } from './caregiver/money/withdrawals'
import { notificationSettings } from './caregiver/notification-settings'
import { openOrders } from './caregiver/sample-open-orders'
import { passFaceCheck, setCaregiver, standing } from './caregiver/standing'
import { trip } from './caregiver/trip'
import { activities } from './catalog/activities'
import { catalog } from './catalog/catalog'
import { consultBusinesses } from './catalog/consult-businesses'
import { homeContent } from './catalog/home-content'
import { medicalProviders } from './catalog/hospitals'
import { packages } from './catalog/packages'
import { siteConfig } from './catalog/site-config'
import { travelFees } from './catalog/travel-fees'
import { announcements } from './content/announcements'
import { videos } from './content/videos'
import { type Area, createPlatform, type PlatformOptions } from './core/platform'
import { coupons } from './coupons/coupons'
import { presence } from './device/presence'
import { push } from './device/push'
import { addresses } from './family/addresses'
import { familyElders } from './family/elders'
import { files } from './files/files'
import { faceChecks } from './identity/face-checks'
import { idCardOcr } from './identity/id-card-ocr'
import { lookups } from './location/lookups'
import { reports } from './location/reports'
import { cart } from './mall/cart'
import { products } from './mall/products'
import { env } from './meta/env'
import { noticesArea } from './notices/notices'
import { activityOrders } from './orders/activity-orders'
import { cancelling } from './orders/cancel-requests'
import { careLogs } from './orders/care-log'
import { complaints } from './orders/complaints'
import { orders } from './orders/orders'
import { packageOrders } from './orders/package-orders'
import { decideCancel, decideRefund, playOrder } from './orders/play-order'
import { refundRequests } from './orders/refund-requests'
import { rescheduling } from './orders/reschedule'
import { reviews } from './orders/reviews'
import { cashier } from './payments/cashier'
import { invoices } from './payments/invoice-headers'
import { savedPayMethods } from './payments/pay-methods'
import { payment } from './payments/payments'
import { search } from './search/search'
import { speech } from './speech/speech'
import { calls } from './support/calls'
import { phones } from './support/phones'
import { playCallee, privacyLine, setPrivacyLine } from './support/privacy-calls'
import { tickets } from './support/tickets'

export type BackendOptions = PlatformOptions

/** Areas put their records into a new store in this order. */
const areas: Area[] = [
  session,
  login,
  captcha,
  sms,
  agreements,
  deletion,
  passwordReset,
  phone,
  consoleLogin,
  qrLogin,
  outsideLogin,
  siteConfig,
  env,
  push,
  files,
  presence,
  lookups,
  reports,
  addresses,
  familyElders,
  idCardOcr,
  faceChecks,
  catalog,
  packages,
  activities,
  consultBusinesses,
  medicalProviders,
  homeContent,
  travelFees,
  cart,
  hall,
  standing,
  listenRules,
  trip,
  notificationSettings,
  basicProfile,
  speech,
  phones,
  careWorkersArea,
  payment,
  cashier,
  savedPayMethods,
  invoices,
  coupons,
  orders,
  cancelling,
  refundRequests,
  rescheduling,
  complaints,
  careLogs,
  reviews,
  noticesArea,
  behaviorScore,
  carePlans,
  earnings,
  announcements,
  videos,
  products,
  search,
  tickets,
  calls,
  privacyLine,
  packageOrders,
  activityOrders,
  openOrders,
]

/** People that no app plays yet. */
const levers = {
  playOrder,
  decideCancel,
  decideRefund,
  setCaregiver,
  passFaceCheck,
  setPrivacyLine,
  playCallee,
  setWithdrawRule,
  decideWithdrawal,
}

/** The stand-in for the platform backend: what it is asked through `fetch`, it answers. */
export const createBackend = (options: BackendOptions = {}) =>
  createPlatform(areas, options, levers)
