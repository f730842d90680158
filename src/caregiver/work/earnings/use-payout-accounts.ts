import { useState } from 'react'
import { apiErrorText } from '@/core/api/api'
import { safeToast } from '@/core/toast/toast'
import type { PayoutAccount } from './earnings-records'
import { readPayoutAccounts } from './earnings-requests'

export type PayoutChoice = ReturnType<typeof usePayoutAccounts>

/** The accounts that money can go to, and the one that it will. */
export function usePayoutAccounts() {
  const [accounts, setAccounts] = useState<PayoutAccount[]>([])
  const [selectedId, select] = useState<number>()

  /** A failure keeps the list, and says so: an empty one would claim that none is bound. */
  const read = () =>
    readPayoutAccounts().then(
      (found) => {
        setAccounts(found)
        return found
      },
      (error): PayoutAccount[] => {
        safeToast('error', apiErrorText(error))
        return []
      },
    )

  return {
    accounts,
    selectedId,
    select,
    async selectDefault() {
      const found = await read()
      select((found.find(({ is_default }) => is_default) ?? found[0])?.id)
    },
    async selectBound(id?: number) {
      const found = await read()
      select(id ?? found.at(-1)?.id)
    },
  }
}
