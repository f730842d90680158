import { centsToYuan, yuanToCents } from '@/core/format/format'
import type { CartItem } from './cart-item'

const isValid = ({ status, review_status, stock, sku_status }: CartItem) =>
  status === 'on' && review_status === 'approved' && stock > 0 && sku_status !== 'off'

/** Whether only the size has gone, and another can be chosen. */
export const needsOtherSize = ({ status, review_status, sku_status }: CartItem) =>
  status === 'on' && review_status === 'approved' && sku_status === 'off'

/**
 * Sorts the cart's entries. What the search hides takes no part in anything: not in the total, and
 * not in a deletion.
 */
export function sortCart(items: CartItem[], search: string) {
  const shown = items.filter((item) => isValid(item) && item.name.includes(search))
  const selected = shown.filter((item) => item.selected)
  const cents = selected.reduce((sum, item) => sum + yuanToCents(item.price) * item.quantity, 0)
  return {
    shown,
    selected,
    unusable: items.filter((item) => !isValid(item)),
    total: centsToYuan(cents),
  }
}
