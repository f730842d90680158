import { useEffect, useEffectEvent, useRef } from 'react'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { type ContractKind, shownOf } from './booking-agreements'
import { bookingAgreements } from './booking-requests'

/**
 * The contracts of an order, and the versions that it is sent with. What was ticked counts for the
 * text that was shown: when a newer one comes, `untick` takes it back.
 */
export function useContracts(kinds: ContractKind[], untick: () => void) {
  const agreements = useScreenQuery(bookingAgreements)
  const shownAgreements = agreements.data && shownOf(agreements.data, kinds)
  const versions = JSON.stringify(shownAgreements)
  const last = useRef(versions)
  const onNewer = useEffectEvent(untick)
  useEffect(() => {
    if (versions === last.current) return
    if (last.current !== undefined) onNewer()
    last.current = versions
  }, [versions])
  return { agreements, shownAgreements }
}
