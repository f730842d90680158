import { queryOptions } from '@tanstack/react-query'
import { NoAnswer } from '@/core/api/api-error'
import { fetchPlatformCitiesGeo } from '../location/location-api'

export const citiesToPick = queryOptions({
  queryKey: ['platform-cities'],
  queryFn: async () => {
    const cities = await fetchPlatformCitiesGeo()
    // The platform always serves some city.
    if (cities.length === 0) throw new NoAnswer()
    return cities
  },
})
