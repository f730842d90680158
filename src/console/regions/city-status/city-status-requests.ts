import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'

export type CityOpenStatus = {
  cityId: number
  cityName: string
  level: string
  /** A city is open when it has all three: its organisation, its instance and its account. */
  isOpen: boolean
  orgExists: boolean
  orgStatus: string
  regionExists: boolean
  accountExists: boolean
  /** Which of "org", "region" and "account" are missing. */
  missing: string[]
  serviceItemCount: number
}

export type CitiesStatus = {
  summary?: { total: number; open: number; notOpen: number } | null
  cities?: CityOpenStatus[] | null
}

export const citiesStatus = queryOptions({
  queryKey: ['console', 'cities-status'],
  queryFn: () => read<CitiesStatus>('/api/v1/admin/cities/status'),
})
