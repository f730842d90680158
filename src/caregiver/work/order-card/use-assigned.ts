import { useQuery } from '@tanstack/react-query'
import { safeArray } from '@/core/format/safe'
import type { CaregiverOrder } from '../caregiver-order'
import { caregiverDispatches } from './pool-requests'
import { useCaregiverLogin } from './use-caregiver-login'

/**
 * The orders that were assigned to this caregiver and wait for her yes or no. What was only pushed
 * to her stands in the hall.
 */
export function useAssigned(refetchInterval: number | false = false): CaregiverOrder[] | undefined {
  const { isLoaded, isCaregiver } = useCaregiverLogin()
  const { data } = useQuery({
    ...caregiverDispatches(),
    enabled: isLoaded && isCaregiver,
    refetchInterval,
  })
  return data && safeArray(data.pending).filter(isAssigned)
}

export const isAssigned = ({ status, push_type }: CaregiverOrder) =>
  status === 'pending_dispatch' && push_type !== 'pushed'
