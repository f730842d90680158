import { lazyScreens } from '@/core/ui/lazy-part'

/** A route file of a console is `export default consoleScreen('CouponsScreen')`. */
export const consoleScreen = lazyScreens(() => import('./all-screens'))
