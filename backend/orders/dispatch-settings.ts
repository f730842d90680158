import { type ConfigKeys, numberUpTo, SWITCH, wholeUpTo } from '../core/config-keys'
import { HQ } from '../core/guard'

/** The upper limit of the radius, … */
export const RADIUS_LIMIT = {
  dispatch_radius_km: { default: 20, shape: numberUpTo(200), writers: HQ },
} satisfies ConfigKeys

/** … who is asked, … */
export const DISPATCH_RULES = {
  dispatchRadiusKm: { default: 20, shape: numberUpTo(200), writers: HQ },
  qualificationCheck: { default: true as boolean, shape: SWITCH, writers: HQ },
} satisfies ConfigKeys

/** … and how many, for how long. */
export const DISPATCH_SCHEDULE = {
  push_count: { default: 3, shape: wholeUpTo(10), writers: HQ },
  push_timeout_min: { default: 5, shape: wholeUpTo(120), writers: HQ },
  auto_dispatch_enabled: { default: true as boolean, shape: SWITCH, writers: HQ },
} satisfies ConfigKeys

/** How many times its booked length a service may last. */
export const OVERTIME = {
  service_overtime_ratio: { default: 1.5, shape: numberUpTo(10), writers: HQ },
} satisfies ConfigKeys
