import dayjs from 'dayjs'
import { centsToYuan, yuanToCents } from '@/core/format/format'
import { lacksService, monthOf, type ServicePackage } from '@/domain/catalog/service-package'

export type Mode = 'single' | 'monthly'

/** What is bought with a package: how many visits, and what they cost. */
export function planOf(pack: ServicePackage, mode: Mode) {
  const month = monthOf(pack)
  const isMonthly = month !== undefined && mode === 'monthly'
  const { visits, price } = isMonthly ? month : { visits: 1, price: pack.price }
  const total = yuanToCents(price)
  const itemsSum = pack.items.reduce((sum, { price }) => sum + yuanToCents(price), 0)
  const singlesTotal = itemsSum * visits
  return {
    isMonthly,
    month,
    visits,
    total: centsToYuan(total),
    /** What one visit costs when its services are ordered one by one. */
    itemsSum: centsToYuan(itemsSum),
    singlesTotal: centsToYuan(singlesTotal),
    saving: centsToYuan(singlesTotal - total),
    isMedical: pack.items.some(({ isMedical }) => isMedical),
    isOffSale: lacksService(pack),
  }
}

export type Plan = ReturnType<typeof planOf>

/** The dates of weekly visits, "YYYY-MM-DD". */
export const buildSchedule = (firstDate: string, count: number) =>
  Array.from({ length: count }, (_, week) =>
    dayjs(firstDate)
      .add(week * 7, 'day')
      .format('YYYY-MM-DD'),
  )
