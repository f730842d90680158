import type { AddonTemplate } from '@/console/catalog/catalog-types'
import { collection, type Db } from '../core/store'
import { DEFAULT_NIGHT } from './pricing-rules'

/** The national surcharges. Pricing finds each by its code. */
export const addonTemplates = collection<AddonTemplate>('addon_templates')

const addon = (code: string, name: string, description: string, value: number) =>
  ({ code, name, description, value, type: 'fixed', enabled: true }) as const

export const nightDescription = ({ start, end }: typeof DEFAULT_NIGHT) =>
  `${start} 至${end < start ? '次日' : ''} ${end} 上门的订单，每单加收`

export const sampleAddons = [
  addon('night', '夜间服务加价', nightDescription(DEFAULT_NIGHT), 30),
  addon('holiday', '节假日加价', '法定节假日上门的订单，每单加收', 0),
  addon('caregiver', '额外护理员', '超出标准配置的护理员，每人加收', 20),
]

/** The surcharges in yuan, by code. One that is switched off is missing, and charged nowhere. */
export type AddonValues = Partial<Record<'night' | 'holiday' | 'caregiver', number>>

export const addonValues = (db: Db): AddonValues =>
  Object.fromEntries(
    db(addonTemplates)
      .list({ enabled: true })
      .map(({ code, value }) => [code, value]),
  )
