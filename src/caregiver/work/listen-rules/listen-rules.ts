import type { FormErrors } from '@/core/form/use-form'
import { safeArray } from '@/core/format/safe'

/** Which orders a caregiver wants to be offered. What is empty or null restricts nothing. */
export interface ListenRules {
  orderTypes: string[]
  timeSlots: string[]
  maxDistanceKm: number | null
  dailyLimit: number | null
  /** In yuan. */
  minAmount: number | null
  areas: number[]
}

/** The rules while they are edited, with the amount as it is typed. */
export type ListenForm = Omit<ListenRules, 'minAmount'> & { minAmount: string }

export const LISTEN_RULES_DEFAULT: ListenForm = {
  orderTypes: [],
  timeSlots: [],
  maxDistanceKm: null,
  dailyLimit: null,
  minAmount: '',
  areas: [],
}

export const LISTEN_ORDER_TYPES = [
  { key: 'service', label: '上门服务单' },
  { key: 'appointment', label: '预约单' },
  { key: 'housekeeping', label: '家政单' },
  { key: 'hk', label: '长护险单' },
  { key: 'package', label: '套餐单' },
  { key: 'combo', label: '组合单' },
  { key: 'activity', label: '活动单' },
  { key: 'medical', label: '医疗护理单' },
]

export const LISTEN_TIME_SLOTS = [
  { key: 'morning', label: '上午 06-12' },
  { key: 'afternoon', label: '下午 12-18' },
  { key: 'evening', label: '晚上 18-24' },
  { key: 'night', label: '凌晨 00-06' },
]

export const LISTEN_DISTANCE_OPTIONS = [null, 3, 5, 10, 20, 50]
export const LISTEN_DAILY_LIMIT_OPTIONS = [null, 1, 2, 3, 5, 10]

export const formOf = (rules: Partial<ListenRules>): ListenForm => ({
  orderTypes: safeArray(rules.orderTypes),
  timeSlots: safeArray(rules.timeSlots),
  maxDistanceKm: rules.maxDistanceKm ?? null,
  dailyLimit: rules.dailyLimit ?? null,
  minAmount: String(rules.minAmount ?? ''),
  areas: safeArray(rules.areas).map(Number),
})

export function rulesOf(form: ListenForm): ListenRules {
  // Chinese keyboards also write full-width digits.
  const typed = form.minAmount.normalize('NFKC').trim()
  return { ...form, minAmount: typed === '' ? null : Number(typed) }
}

export function listenErrors(form: ListenForm): FormErrors<ListenForm> {
  const amount = rulesOf(form).minAmount ?? 0
  return Number.isFinite(amount) && amount >= 0
    ? {}
    : { minAmount: '单笔最低金额需为不小于 0 的数字' }
}

/** Adds a value, or takes it out. Keeps the order of choosing, and the values that have no chip. */
export const toggled = <Value>(chosen: Value[], value: Value) =>
  chosen.includes(value) ? chosen.filter((one) => one !== value) : [...chosen, value]
