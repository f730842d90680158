import { lazyScreens } from '@/core/ui/lazy-part'

export const sideScreen = lazyScreens(() => import('@/auth/scan-login/scan-login-screen'))
