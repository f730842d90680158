import dayjs from 'dayjs'
import { centsToYuan, yuanToCents } from '@/core/format/format'
import { lacksService, type ServicePackage } from '@/domain/catalog/service-package'

export type Mode = 'single' | 'monthly'

/** What is bought with a package: how many visits, and what they cost. */
export function planOf(pack: ServicePackage, mode: Mode) {
  const isMonthly = pack.support_monthly === true && mode === 'monthly'
  const monthlyVisits = Math.max(1, Number(pack.times) || 4)
  const single = yuanToCents(pack.price)
  const monthly = yuanToCents(pack.monthly_price ?? centsToYuan(single * monthlyVisits))
  const visits = isMonthly ? monthlyVisits : 1
  const total = isMonthly ? monthly : single
  const itemsSum = pack.items.reduce((sum, { price }) => sum + yuanToCents(price), 0)
  const singlesTotal = itemsSum * visits
  return {
    isMonthly,
    monthlyVisits,
    single: centsToYuan(single),
    monthly: centsToYuan(monthly),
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
