import { lazyScreens } from '@/core/ui/lazy-part'

/** A route file of a screen off the daily roads is `export default sideScreen('CgWalletScreen')`. */
export const sideScreen = lazyScreens(() => import('./side-screens'))
