import type { SafeRouter } from '@/core/router/safe-router'

/**
 * Leads from a form to the payment of the order that it has placed. Back from there lies the order:
 * whoever came back to the form would book a second time.
 */
export function openPayment(router: SafeRouter, { id, amount }: { id: number; amount?: number }) {
  router.replaceAndPush(['/family/order-detail', { id }], ['/family/order-pay', { id, amount }])
}
