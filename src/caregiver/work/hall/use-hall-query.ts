import { useEffect } from 'react'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { feedAvailableOrders } from '../announcer/announcer'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { caregiverHall } from '../work-requests'

/** The hall's answer. The voice hears of new orders as soon as a screen shows them. */
export function useHallQuery() {
  const { isLoaded } = useCaregiverLogin()
  const query = useScreenQuery({ ...caregiverHall(), enabled: isLoaded })
  const hall = query.data
  useEffect(() => {
    if (hall?.canAccept && hall.isOnline) feedAvailableOrders(hall.available ?? [])
  }, [hall])
  return query
}
