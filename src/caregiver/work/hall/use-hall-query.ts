import { useQuery } from '@tanstack/react-query'
import { NoAnswer } from '@/core/api/api'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useAuth } from '@/session/auth-context'
import { useAnnounce } from '../announcer/use-announce'
import type { CaregiverHall } from '../caregiver-order'
import { keptVisits } from '../kept-visits'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { caregiverHall, heardHall, isRefusal } from '../work-requests'

const PERIOD = 8000

/** Whether a first answer has failed to come, and may still do so. */
const isUnread = (hall: CaregiverHall | undefined, error: Error | null) =>
  !hall && !!error && !isRefusal(error)

/**
 * The hall's answer. The voice hears of new orders as soon as a screen shows them. Without a line, and
 * without a first answer, it is asked for again until there is one.
 */
export function useHallQuery() {
  const { isLoaded } = useCaregiverLogin()
  // A resting caregiver polls no hall: what the voice asks for shows that the line is gone.
  const heard = useQuery({ ...heardHall(), enabled: false })
  const query = useScreenQuery({
    ...caregiverHall(),
    enabled: isLoaded,
    refetchInterval: ({ state: { data, error } }) =>
      (error instanceof NoAnswer || heard.error instanceof NoAnswer || isUnread(data, error)) &&
      PERIOD,
  })
  useAnnounce(query.data)
  return query
}

/**
 * The visits that this phone has kept, while the hall cannot be read. A refused one shows none: they
 * may be hers no more.
 */
export function useVisitsWithoutHall({ data, error }: ReturnType<typeof useHallQuery>) {
  const { profile } = useAuth()
  const isWanted = isUnread(data, error) && !!profile
  const kept = useScreenQuery({ ...keptVisits(String(profile?.id)), enabled: isWanted })
  return (isWanted && kept.data) || []
}
