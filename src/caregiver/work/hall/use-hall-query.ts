import { useScreenQuery } from '@/core/query/use-screen-query'
import { useAnnounce } from '../announcer/use-announce'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { caregiverHall } from '../work-requests'

/** The hall's answer. The voice hears of new orders as soon as a screen shows them. */
export function useHallQuery() {
  const { isLoaded } = useCaregiverLogin()
  const query = useScreenQuery({ ...caregiverHall(), enabled: isLoaded })
  useAnnounce(query.data)
  return query
}
