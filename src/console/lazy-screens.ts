import { lazyScreens } from '@/core/ui/lazy-part'
import type { AREAS } from './lazy-screens.consoles'

type Areas = typeof AREAS

const screenOf = lazyScreens(() => import('./all-screens'))

/**
 * A route file of a console is `export default consoleScreen('marketing', 'AdminCouponsScreen')`.
 * Outside the consoles' own build, all of them are one script.
 */
export const consoleScreen = <Area extends keyof Areas>(
  _area: Area,
  name: Parameters<Areas[Area]>[0],
) => screenOf(name)
