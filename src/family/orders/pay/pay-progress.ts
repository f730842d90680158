import { localStore } from '@/core/storage/local-store'

/**
 * The key under which the device remembers that somebody went to a web page to pay, and may not
 * have come back from there.
 */
const KEY = 'pay_progress'

export async function rememberWebPayment(orderId: number): Promise<void> {
  // Paying matters more than this note.
  await localStore.set(KEY, JSON.stringify({ orderId, ts: Date.now() })).catch(() => {})
}

/** Whether an order was left at a web page. It is told once. */
export async function takeWebPayment(orderId: number): Promise<boolean> {
  try {
    const progress = JSON.parse((await localStore.get(KEY)) ?? 'null')
    if (progress?.orderId !== orderId) return false
    await localStore.remove(KEY)
    return true
  } catch {
    return false
  }
}
