import { lazyScreens } from '@/core/ui/lazy-part'

export const accountScreen = lazyScreens(() => import('./screens'))
