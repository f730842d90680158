import { safeNumber } from '@/core/format/safe'
import type { Position } from '@/device/location/position'
import type { CaregiverHall, CaregiverOrder } from '../caregiver-order'
import { kmTo } from '../order-card/own-position'
import { barTip, guestTip, type StandingTip } from '../order-card/standing-tip'
import { itemNames } from '../order-facts'

export type SortKey = 'distance' | 'income'

export const ALL_TYPES = 'all'
const FAR_AWAY = 99_999

const typeOf = (order: CaregiverOrder) => itemNames(order)[0] ?? ''

/**
 * The types among the open orders. The chosen one stays when its last order is gone: it explains
 * the empty list.
 */
export function serviceTypes(orders: CaregiverOrder[], chosen: string) {
  const names = new Set([...orders.map(typeOf), chosen])
  return [...names].filter((name) => name && name !== ALL_TYPES)
}

export function grabList(orders: CaregiverOrder[], type: string, by: SortKey, own?: Position) {
  const rank = (order: CaregiverOrder) =>
    by === 'income' ? -safeNumber(order.estimatedIncome) : (kmTo(order, own) ?? FAR_AWAY)
  return orders
    .filter((order) => type === ALL_TYPES || typeOf(order) === type)
    .sort((a, b) => rank(a) - rank(b))
}

/**
 * Where an order is. The district is said once: a guest's address is nothing else, and many begin
 * with it.
 */
export function grabAddress({ address_snapshot }: CaregiverOrder) {
  const district = address_snapshot?.district ?? ''
  const detail = address_snapshot?.detail ?? ''
  return detail.includes(district) ? detail : district + detail
}

const WORDS = {
  guest: '游客浏览中：全部可抢单量可见，登录并完成认证后即可抢单',
  unverified: '未通过认证：可浏览全部可抢单量，认证通过后才能抢单',
}

export function grabTip(isCaregiver: boolean, hall?: CaregiverHall): StandingTip | undefined {
  if (!isCaregiver) return guestTip(WORDS.guest)
  if (!hall || hall.testMode) return
  if (hall.canAccept) return barTip(hall)
  return {
    tone: 'info',
    icon: 'id-card',
    text: WORDS.unverified,
    action: { label: '去认证', path: '/caregiver/onboarding' },
  }
}
