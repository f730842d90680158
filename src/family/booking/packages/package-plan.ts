import dayjs from 'dayjs'
import type { ServicePackage } from '@/domain/catalog/service-package'

export type Mode = 'single' | 'monthly'

const toCent = (amount: number) => Math.round(amount * 100) / 100

/** What is bought with a package: how many visits, and what they cost. */
export function planOf(pack: ServicePackage, mode: Mode) {
  const isMonthly = pack.support_monthly === true && mode === 'monthly'
  const monthlyVisits = Math.max(1, Number(pack.times) || 4)
  const single = Number(pack.price) || 0
  const monthly = Number(pack.monthly_price ?? toCent(single * monthlyVisits))
  const visits = isMonthly ? monthlyVisits : 1
  const total = isMonthly ? monthly : single
  const itemsSum = toCent(pack.items.reduce((sum, { price }) => sum + (Number(price) || 0), 0))
  const singlesTotal = toCent(itemsSum * visits)
  return {
    isMonthly,
    monthlyVisits,
    single,
    monthly,
    visits,
    total,
    /** Of one visit, when its services are ordered one by one. */
    itemsSum,
    singlesTotal,
    saving: toCent(singlesTotal - total),
    isMedical: pack.items.some(({ isMedical }) => isMedical),
    isOffSale: pack.items.some(({ available }) => !available),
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
