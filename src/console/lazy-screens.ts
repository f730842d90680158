import { lazyScreens } from '@/core/ui/lazy-part'

/** The areas of the consoles: each is one script, but the frame, with which their build starts. */
const AREAS = {
  accounts: lazyScreens(() => import('./accounts/screens')),
  assistant: lazyScreens(() => import('./assistant/screens')),
  calls: lazyScreens(() => import('./calls/screens')),
  caregivers: lazyScreens(() => import('./caregivers/screens')),
  catalog: lazyScreens(() => import('./catalog/screens')),
  content: lazyScreens(() => import('@/content/console/screens')),
  elders: lazyScreens(() => import('./elders/screens')),
  finance: lazyScreens(() => import('./finance/screens')),
  hospital: lazyScreens(() => import('@/hospital/screens')),
  housekeeping: lazyScreens(() => import('@/housekeeping/console/screens')),
  inbox: lazyScreens(() => import('./inbox/screens')),
  mall: lazyScreens(() => import('@/mall/console/screens')),
  marketing: lazyScreens(() => import('./marketing/screens')),
  operations: lazyScreens(() => import('./operations/screens')),
  orders: lazyScreens(() => import('./orders/screens')),
  payments: lazyScreens(() => import('./payments/screens')),
  quality: lazyScreens(() => import('./quality/screens')),
  regions: lazyScreens(() => import('./regions/screens')),
  service: lazyScreens(() => import('./service/screens')),
  settings: lazyScreens(() => import('./settings/screens')),
  shell: lazyScreens(async () => require('./shell/screens') as typeof import('./shell/screens')),
  users: lazyScreens(() => import('./users/screens')),
}

type Areas = typeof AREAS

/** A route file of a console is `export default consoleScreen('marketing', 'AdminCouponsScreen')`. */
export const consoleScreen = <Area extends keyof Areas>(
  area: Area,
  name: Parameters<Areas[Area]>[0],
) => (AREAS[area] as (name: string) => ReturnType<Areas[Area]>)(name)
