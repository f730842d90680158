import { lazyScreens } from '@/core/ui/lazy-part'

/**
 * Binds a screen off the daily roads to its route: the file is `export default
 * sideScreen('CgWalletScreen')`.
 */
export const sideScreen = lazyScreens(() => import('./side-screens'))
