import type { SafeRouter } from '@/core/router/safe-router'

/** One step back, or to `home` when a link has opened the screen and nothing lies below it. */
export function leaveTo(home: string, router: SafeRouter) {
  if (router.canGoBack()) router.back()
  else router.replace(home)
}
