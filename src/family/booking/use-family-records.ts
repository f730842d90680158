import type { Loadable } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { familyAddresses } from '@/family/account/addresses/address-requests'
import { familyElders } from '@/family/account/elders/elder-requests'
import { useAuth } from '@/session/auth-context'

export const useFamilyElders = () => useOwnRecords(familyElders)

export const useFamilyAddresses = () => useOwnRecords(familyAddresses)

type ListRequest<Item> = { queryKey: string[]; queryFn: () => Promise<Item[]> }

/**
 * Reads the family's own records. Guests may look at every order form: they have none, and none are
 * asked for.
 */
function useOwnRecords<Item>(request: ListRequest<Item>): Loadable<Item[]> {
  const { token, isLoading } = useAuth()
  const { data, error, refetch } = useScreenQuery({ ...request, enabled: token !== null })
  return { data: token === null && !isLoading ? [] : data, error, refetch }
}
