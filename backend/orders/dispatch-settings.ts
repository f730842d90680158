import { type ConfigKeys, numberUpTo, SWITCH, wholeUpTo } from '../core/config-keys'
import { HQ } from '../core/guard'

/** How far a pushed order may be from a caregiver at most, whatever the dispatch rules say. */
export const RADIUS_LIMIT = {
  dispatch_radius_km: { default: 20, shape: numberUpTo(200), writers: HQ },
} satisfies ConfigKeys

/** To whom an order is pushed: within which distance, and whether certificates are checked. */
export const DISPATCH_RULES = {
  dispatchRadiusKm: { default: 20, shape: numberUpTo(200), writers: HQ },
  qualificationCheck: { default: true as boolean, shape: SWITCH, writers: HQ },
} satisfies ConfigKeys

/** To how many caregivers an order is pushed, and how long they may take to answer. */
export const DISPATCH_SCHEDULE = {
  push_count: { default: 3, shape: wholeUpTo(10), writers: HQ },
  push_timeout_min: { default: 5, shape: wholeUpTo(120), writers: HQ },
  auto_dispatch_enabled: { default: true as boolean, shape: SWITCH, writers: HQ },
} satisfies ConfigKeys

/** How many times its booked length a service may last. */
export const OVERTIME = {
  service_overtime_ratio: { default: 1.5, shape: numberUpTo(10), writers: HQ },
} satisfies ConfigKeys
