import { queryOptions } from '@tanstack/react-query'
import { answered, api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import { formOf, type ListenRules } from './listen-rules'

const PATH = '/api/v1/caregiver/listen-rules'

export const listenForm = () =>
  queryOptions({
    queryKey: ['listen-rules'],
    queryFn: async () => formOf(answered(await api<Partial<ListenRules> | null>(PATH))),
    // Each answer replaces the form: a look into another app must not cost what was chosen.
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  })

export const saveListenRules = async (rules: ListenRules) =>
  answered(await api<object | null>(PATH, { method: 'PUT', body: rules }))

type CityAreas = { districts?: { areas?: { id: number | string; name: string }[] }[] } | null

/** The service areas of a city as choices, district by district. */
export const areaOptions = (cityId?: number | null) =>
  queryOptions({
    queryKey: ['city-areas', cityId],
    async queryFn() {
      if (cityId == null) return []
      const path = `/api/v1/location/areas?cityId=${encodeURIComponent(cityId)}`
      return safeArray((await api<CityAreas>(path))?.districts)
        .flatMap(({ areas }) => safeArray(areas))
        .map(({ id, name }) => ({ key: Number(id), label: name }))
    },
  })
