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
import { hall } from './caregiver/hall'
import { notificationSettings } from './caregiver/notification-settings'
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
import { presence } from './device/presence'
import { push } from './device/push'
import { addresses } from './family/addresses'
import { familyElders } from './family/elders'
import { files } from './files/files'
import { idCardOcr } from './identity/id-card-ocr'
import { lookups } from './location/lookups'
import { reports } from './location/reports'
import { cart } from './mall/cart'
import { products } from './mall/products'
import { env } from './meta/env'
import { activityOrders } from './orders/activity-orders'
import { orders } from './orders/orders'
import { packageOrders } from './orders/package-orders'
import { reviews } from './orders/reviews'
import { search } from './search/search'
import { calls } from './support/calls'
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
  catalog,
  packages,
  activities,
  consultBusinesses,
  medicalProviders,
  homeContent,
  travelFees,
  cart,
  hall,
  notificationSettings,
  calls,
  basicProfile,
  orders,
  reviews,
  announcements,
  videos,
  products,
  search,
  tickets,
  packageOrders,
  activityOrders,
]

/** The stand-in for the platform backend: what it is asked through `fetch`, it answers. */
export const createBackend = (options: BackendOptions = {}) => createPlatform(areas, options)
