/** The parties' shares of an order, as fractions that add up to 1. */
export interface Ratio {
  hq: number
  /** A city that headquarters runs itself has none. */
  franchisee?: number
  caregiver: number
}

/** The commissions in percent, by id. */
export interface CommissionRules {
  byCategory: Record<string, number>
  byDistrict: Record<string, number>
}

/**
 * A share for some orders. Null stands for every category, every city, or an open end. Amounts are
 * in yuan.
 */
export interface TierRule extends Required<Ratio> {
  id: string
  model: 'franchisee' | 'direct'
  categoryId: number | null
  regionId: number | null
  minAmount: number | null
  maxAmount: number | null
}

export type Cycle = 'T1' | 'T7' | 'weekly' | 'monthly'

export interface CycleRule {
  id: string
  scopeType: 'city' | 'category'
  /** 0 while none is chosen. */
  scopeValue: number
  cycle: Cycle
}

export interface ShareConfigs {
  settlement_ratio: Ratio
  settlement_ratio_direct: Ratio
  platform_commission_rules: CommissionRules
  tiered_profit_rules: TierRule[]
  settlement_cycle_rules: CycleRule[]
}

/** The business types that can have a rate of their own. */
export const BUSINESS_NAMES = {
  service: '上门服务单',
  appointment: '预约单',
  housekeeping: '家政单',
  hk: '长护险单',
  package: '套餐单',
  combo: '组合单',
  activity: '活动单',
  medical: '医疗护理单',
  mall: '商城商品',
  paid_content: '精选内容',
  consult: '咨询工单',
} as const

export type RatedBusiness = keyof typeof BUSINESS_NAMES

/** The rates by business type, in percent. */
export type TypeRates = Partial<Record<RatedBusiness, number>>

export interface CityPlatformRate {
  region_id: number
  region_name?: string
  city?: string
  /** Headquarters takes a commission of franchises only, and of hospitals in every city. */
  is_franchise?: boolean
  is_enable: boolean
  /** Null falls back to the global rate. */
  platform_rate: number | null
  region_rates?: TypeRates | null
  version?: string
}

/** What the rates' page reads: headquarters gets `cities`, a city its own rates. */
export interface CityRatesAnswer {
  globalRate?: number
  cities?: CityPlatformRate[]
  platformRate?: number | null
  regionRates?: TypeRates | null
  isFranchise?: boolean
}

interface Option {
  id: number
  name: string
}

export type PricingOptions = Record<'categories' | 'districts', Option[]> & {
  cities: (Option & { isFranchise?: boolean })[]
}

/** The prices that hold for every order, in yuan and minutes. */
export interface PricingConfig {
  /** "HH:mm". The window may run past midnight. */
  nightSurcharge: { start: string; end: string; amount: number }
  holidaySurcharge: number
  overTimeFirstMinutes: number
  overTimeFirstPrice: number
  overTimeStepMinutes: number
  overTimeStepPrice: number
  materialFeeCap: number
  /** The caps by category. One without a cap follows `materialFeeCap`. */
  materialFeeCapByCategory: Record<string, number>
  nightEnabled: boolean
  holidayEnabled: boolean
  overTimeEnabled: boolean
  materialCapEnabled: boolean
  overTimeMultiplier: number
  overTimeThresholdMinutes: number
}
