import { useQuery } from '@tanstack/react-query'
import { INITIAL_SWITCHES } from './channels'
import { socialSwitches } from './social-requests'

/** Which social logins the platform offers, as it is now: a channel may close at any time. */
export function useSocialSwitches() {
  const { data } = useQuery({ ...socialSwitches, refetchInterval: 2000 })
  return data?.switches ?? INITIAL_SWITCHES
}
