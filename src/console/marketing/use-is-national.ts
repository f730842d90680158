import { isHqAccount, usePageCity } from '@/console/shell'
import { useAuth } from '@/session/auth-context'

/** Whether what is saved here holds for the whole country, and not for one city. */
export function useIsNational() {
  const { profile } = useAuth()
  const city = usePageCity()
  return isHqAccount(profile) && !city
}
