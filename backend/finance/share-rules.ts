import type { ShareConfigs, TierRule, TypeRates } from '@/console/finance/pricing/pricing-types'
import { readSetting } from '../core/settings'
import { collection, type Db, type Row } from '../core/store'

export const DEFAULT_RULES: ShareConfigs = {
  settlement_ratio: { hq: 0.15, franchisee: 0.2, caregiver: 0.65 },
  settlement_ratio_direct: { hq: 0.35, caregiver: 0.65 },
  platform_commission_rules: { byCategory: {}, byDistrict: {} },
  tiered_profit_rules: [],
  settlement_cycle_rules: [],
}

export const shareRule = <Key extends keyof ShareConfigs>(db: Db, key: Key) =>
  (readSetting(db, key) ?? DEFAULT_RULES[key]) as ShareConfigs[Key]

/** Shares are counted in hundredths of a percent. */
export const WHOLE_SHARE = 10_000

export const pointsOf = (fraction = 0) => Math.round(fraction * WHOLE_SHARE)

/** What the platform takes where no rate is set, in percent. */
export const globalRate = (db: Db) => pointsOf(shareRule(db, 'settlement_ratio').hq) / 100

export const isBounded = ({ minAmount, maxAmount }: TierRule) =>
  minAmount !== null || maxAmount !== null

/** What the platform takes of a city's business, in percent. Its id is the city's. */
interface CityRates extends Row {
  platform_rate?: number
  region_rates: TypeRates
}

export const cityRates = collection<CityRates>('city_platform_rates')

/** What the platform takes of goods, or of a hospital's work, in percent. */
export function cityRateFor(db: Db, cityId: number | undefined, business: 'mall' | 'medical') {
  const rates = db(cityRates).get(cityId ?? 0)
  return rates?.region_rates[business] ?? rates?.platform_rate ?? globalRate(db)
}
