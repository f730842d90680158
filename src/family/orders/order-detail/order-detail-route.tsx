import { lazyPage } from '@/core/ui/lazy-part'

/**
 * One order of the family. Two routes show it: as their own content it would be part of every
 * visitor's first load.
 */
export const FamilyOrderDetail = lazyPage(
  async () => (await import('../order-screens')).FamilyOrderDetailScreen,
)
