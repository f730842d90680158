import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'

export const DEFAULT_NIGHT = { start: '19:00', end: '06:00' }

/** The amounts and switches of night and holiday are those of the add-on templates. */
const DEFAULT_RULES = {
  nightWindow: DEFAULT_NIGHT,
  // The caps below are only kept: nothing collects money after a service.
  materialCapEnabled: true,
  materialFeeCap: 200,
  materialFeeCapByCategory: {} as Record<string, number>,
  overTimeEnabled: true,
  overTimeFirstMinutes: 15,
  overTimeFirstPrice: 20,
  overTimeStepMinutes: 30,
  overTimeStepPrice: 30,
  overTimeMultiplier: 2,
  overTimeThresholdMinutes: 30,
}

export type PricingRules = typeof DEFAULT_RULES

export const pricingRules = (db: Db) =>
  (readSetting(db, 'pricing_rules') as PricingRules | undefined) ?? DEFAULT_RULES

export const savePricingRules = (db: Db, rules: PricingRules) =>
  saveSetting(db, 'pricing_rules', rules)

/** Whether a visit is at night. One at the window's start is, one at its end is not. */
export function isAtNight(time: string, { start, end }: PricingRules['nightWindow']) {
  if (!time) return false
  return start < end ? time >= start && time < end : time >= start || time < end
}
