import { DISPATCH_RULE_MAKERS } from '@/console/shell/rights'
import { type ConfigKeys, numberFrom, numberUpTo, SWITCH, wholeUpTo } from '../core/config-keys'

/** How far a pushed order may be from a caregiver at most, whatever the dispatch rules say. */
export const RADIUS_LIMIT = {
  dispatch_radius_km: { default: 20, shape: numberUpTo(200), writers: DISPATCH_RULE_MAKERS },
} satisfies ConfigKeys

/** To whom an order is pushed: within which distance, and whether certificates are checked. */
export const DISPATCH_RULES = {
  dispatchRadiusKm: { default: 20, shape: numberUpTo(200) },
  qualificationCheck: { default: true as boolean, shape: SWITCH },
} satisfies ConfigKeys

/** To how many caregivers an order is pushed, and how long they may take to answer. */
export const DISPATCH_SCHEDULE = {
  push_count: { default: 3, shape: wholeUpTo(10) },
  push_timeout_min: { default: 5, shape: wholeUpTo(120) },
  auto_dispatch_enabled: { default: true as boolean, shape: SWITCH },
} satisfies ConfigKeys

/** How many times its booked length a service may last: whoever stays as booked is not late. */
export const OVERTIME = {
  service_overtime_ratio: { title: '服务超时倍数阈值', default: 1.5, shape: numberFrom(1, 10) },
} satisfies ConfigKeys
