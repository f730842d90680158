import { lazyScreens } from '@/core/ui/lazy-part'

export const caregiverScreen = lazyScreens(() => import('./road-screens'))
