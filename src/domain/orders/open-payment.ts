import type { SafeRouter } from '@/core/router/safe-router'

const listeners = new Set<() => void>()

/** Tells of each order that leaves its form: what was chosen for it must not be ordered again. */
export function onOrderPlaced(listener: () => void) {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/**
 * Leads from a form to the payment of the order that it has placed. Back from there lies the order:
 * whoever came back to the form would book a second time.
 */
export function openPayment(router: SafeRouter, { id, amount }: { id: number; amount?: number }) {
  for (const listener of listeners) listener()
  router.replaceAndPush(['/family/order-detail', { id }], ['/family/order-pay', { id, amount }])
}
