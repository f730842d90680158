/** A refused action that waits for the caregiver's face check. */
export interface VerifyRetry {
  action: 'accept' | 'start'
  orderId: number
  /** Of an order that she takes: what she has agreed to. */
  version?: string
}

let slot: { retry: VerifyRetry; hasPassed: boolean } | undefined

export function scheduleVerifyRetry(retry: VerifyRetry) {
  slot = { retry, hasPassed: false }
}

export function notifyVerifyPassed() {
  if (slot) slot.hasPassed = true
}

/** The waiting action, if the check was passed. Either way nothing waits afterwards. */
export function consumeVerifyRetry(): VerifyRetry | undefined {
  const retry = slot?.hasPassed ? slot.retry : undefined
  slot = undefined
  return retry
}
