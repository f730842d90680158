import { useRef } from 'react'
import { ApiError } from '@/core/api/api'
import { randomUUID } from '@/core/api/random-uuid'
import { askToWithdraw } from './earnings-requests'

/** One key for all attempts until one is settled: a lost answer cannot lead to two withdrawals. */
export function useAskToWithdraw() {
  const heldKey = useRef('')
  return (wish: { accountId?: number; amount: number }) => {
    if (!heldKey.current) heldKey.current = randomUUID()
    return askToWithdraw({ ...wish, idempotencyKey: heldKey.current }).then(
      () => {
        heldKey.current = ''
      },
      (error) => {
        // The key may stand for an earlier request that did arrive: then it would be refused for ever.
        if (error instanceof ApiError && error.status === 409) heldKey.current = ''
        throw error
      },
    )
  }
}
