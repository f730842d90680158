import { lazyScreens } from '@/core/ui/lazy-part'

export const supportScreen = lazyScreens(() => import('./all-screens'))
