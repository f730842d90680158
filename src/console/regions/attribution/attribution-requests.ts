import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import { fetchPlatformCities } from '@/device/location/location-api'

export type CityAttributionEntity = {
  entity: string
  table: string
  city_field: string
  /** "direct", or "derived" through a related record. */
  strategy: string
  has_city_column: boolean
  total: number
  null_count: number
  /** In percent. */
  fill_rate: number
  remark: string
  /** The number of records, by city id. */
  distinct_cities?: Record<string, number> | null
}

export type AttributionReport = {
  summary?: { total_entities?: number; direct?: number; derived?: number; null_total?: number }
  entities?: CityAttributionEntity[] | null
  generatedAt?: string
}

export const attributionReport = queryOptions({
  queryKey: ['console', 'city-attribution'],
  queryFn: () => read<AttributionReport>('/api/v1/admin/audit/city-attribution'),
})

export const cityNames = queryOptions({
  queryKey: ['console', 'city-names'],
  queryFn: async (): Promise<Record<string, string>> =>
    Object.fromEntries((await fetchPlatformCities()).map(({ id, name }) => [id, name])),
})
