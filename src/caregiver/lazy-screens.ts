import { lazyScreens } from '@/core/ui/lazy-part'

type Screen = Exclude<keyof typeof import('./road-screens'), 'leavingNote'>

export const caregiverScreen = lazyScreens<Screen>(() => import('./road-screens'))
