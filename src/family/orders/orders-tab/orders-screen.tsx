import { lazyPage } from '@/core/ui/lazy-part'

/**
 * The family's orders, as a tab and as a screen of their own: written here directly, they would be
 * part of every first load.
 */
export const FamilyOrdersScreen = lazyPage(
  async () => (await import('../order-screens')).OrdersPage,
)
