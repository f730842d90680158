import { lazyPage } from '@/core/ui/lazy-part'

/** The tab "我的" of both apps for a visitor without a login. */
export const GuestProfile = lazyPage(async () => (await import('./guest-page')).GuestPage)
