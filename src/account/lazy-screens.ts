import { lazyScreens } from '@/core/ui/lazy-part'

export const settingsScreen = lazyScreens(() => import('./screens'))
