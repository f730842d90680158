import type { SafeRouter } from '@/core/router/safe-router'
import { createSignal } from '@/core/signal'

const placed = createSignal()

/** Tells of each order that leaves its form: what was chosen for it must not be ordered again. */
export const onOrderPlaced = placed.listen

/**
 * Leads from a form to the payment of the order that it has placed. Back from there lies the order:
 * whoever came back to the form would book a second time.
 */
export function openPayment(router: SafeRouter, { id, amount }: { id: number; amount?: number }) {
  placed.emit()
  router.replaceAndPush(['/family/order-detail', { id }], ['/family/order-pay', { id, amount }])
}
