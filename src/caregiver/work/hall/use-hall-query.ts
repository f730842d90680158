import { useQuery } from '@tanstack/react-query'
import { NoAnswer } from '@/core/api/api'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useAuth } from '@/session/auth-context'
import { useAnnounce } from '../announcer/use-announce'
import { keptVisits } from '../kept-visits'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { caregiverHall, heardHall } from '../work-requests'

const PERIOD = 8000

/**
 * The hall's answer. The voice hears of new orders as soon as a screen shows them. Without a line it
 * is asked for again until there is one.
 */
export function useHallQuery() {
  const { isLoaded } = useCaregiverLogin()
  // Whoever rests polls no hall: that the line is gone shows in what the voice asks for.
  const heard = useQuery({ ...heardHall(), enabled: false })
  const query = useScreenQuery({
    ...caregiverHall(),
    enabled: isLoaded,
    refetchInterval: ({ state }) =>
      (state.error instanceof NoAnswer || heard.error instanceof NoAnswer) && PERIOD,
  })
  useAnnounce(query.data)
  return query
}

/** The visits that this phone has kept, while the hall cannot be read. */
export function useVisitsWithoutHall({ data, error }: ReturnType<typeof useHallQuery>) {
  const { profile } = useAuth()
  const isWanted = !data && !!error && !!profile
  const kept = useQuery({ ...keptVisits(String(profile?.id)), enabled: isWanted })
  return (isWanted && kept.data) || []
}
