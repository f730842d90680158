import { lazyScreens } from '@/core/ui/lazy-part'

export const offerScreen = lazyScreens(() => import('./offer-screens'))
