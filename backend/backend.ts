import { login } from './auth/login'
import { session } from './auth/session'
import { hall } from './caregiver/hall'
import { notificationSettings } from './caregiver/notification-settings'
import { siteConfig } from './catalog/site-config'
import { type Area, createPlatform, type PlatformOptions } from './core/platform'
import { presence } from './device/presence'
import { push } from './device/push'
import { cart } from './mall/cart'
import { env } from './meta/env'
import { calls } from './support/calls'

export type BackendOptions = PlatformOptions

/** Areas put their records into a new store in this order. */
const areas: Area[] = [
  session,
  login,
  siteConfig,
  env,
  push,
  presence,
  cart,
  hall,
  notificationSettings,
  calls,
]

/** The stand-in for the platform backend: what it is asked through `fetch`, it answers. */
export const createBackend = (options: BackendOptions = {}) => createPlatform(areas, options)
