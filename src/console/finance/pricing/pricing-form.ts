import type { Versioned } from '@/core/api/api'
import type { PricingConfig, PricingOptions } from './pricing-types'
import { numberIn, numbersById, textsById } from './typed-rules'

export const NUMBER_LABELS = {
  nightAmount: '夜间加价金额（元）',
  holidaySurcharge: '节假日加价金额（元）',
  overTimeFirstMinutes: '起步时长（分钟）',
  overTimeFirstPrice: '起步价（元）',
  overTimeStepMinutes: '阶梯时长（分钟）',
  overTimeStepPrice: '阶梯单价（元/阶梯）',
  materialFeeCap: '全局耗材费上限（元）',
} as const

export type PricingForm = ReturnType<typeof formOfPricing>

export const formOfPricing = (stored: Versioned<Partial<PricingConfig>> = {}) => ({
  version: stored.version,
  nightStart: stored.nightSurcharge?.start || '22:00',
  nightEnd: stored.nightSurcharge?.end || '06:00',
  nightAmount: String(stored.nightSurcharge?.amount ?? 30),
  holidaySurcharge: String(stored.holidaySurcharge ?? 50),
  overTimeFirstMinutes: String(stored.overTimeFirstMinutes ?? 15),
  overTimeFirstPrice: String(stored.overTimeFirstPrice ?? 20),
  overTimeStepMinutes: String(stored.overTimeStepMinutes ?? 30),
  overTimeStepPrice: String(stored.overTimeStepPrice ?? 30),
  materialFeeCap: String(stored.materialFeeCap ?? 200),
  categoryCaps: textsById(stored.materialFeeCapByCategory),
  nightEnabled: stored.nightEnabled !== false,
  holidayEnabled: stored.holidayEnabled !== false,
  overTimeEnabled: stored.overTimeEnabled !== false,
  materialCapEnabled: stored.materialCapEnabled !== false,
})

/** The time in a field. Chinese keyboards write a full-width colon. */
const timeOf = (text: string) => text.normalize('NFKC').trim()

export function pricingBody(form: PricingForm, { categories }: PricingOptions): PricingConfig {
  const number = (name: keyof typeof NUMBER_LABELS) =>
    numberIn(form[name], `「${NUMBER_LABELS[name]}」`) ?? 0
  return {
    nightSurcharge: {
      start: timeOf(form.nightStart),
      end: timeOf(form.nightEnd),
      amount: number('nightAmount'),
    },
    holidaySurcharge: number('holidaySurcharge'),
    overTimeFirstMinutes: number('overTimeFirstMinutes'),
    overTimeFirstPrice: number('overTimeFirstPrice'),
    overTimeStepMinutes: number('overTimeStepMinutes'),
    overTimeStepPrice: number('overTimeStepPrice'),
    materialFeeCap: number('materialFeeCap'),
    materialFeeCapByCategory: numbersById(form.categoryCaps, categories, '耗材费上限'),
    nightEnabled: form.nightEnabled,
    holidayEnabled: form.holidayEnabled,
    overTimeEnabled: form.overTimeEnabled,
    materialCapEnabled: form.materialCapEnabled,
    overTimeMultiplier: 2,
    overTimeThresholdMinutes: 30,
  }
}
