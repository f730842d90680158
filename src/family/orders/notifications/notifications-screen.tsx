import { lazyPage } from '@/core/ui/lazy-part'

/**
 * The notices, as a tab and as a screen of their own: written here directly, they would be part of
 * every first load.
 */
export const FamilyNotificationsScreen = lazyPage(
  async () => (await import('../order-screens')).NotificationsPage,
)
