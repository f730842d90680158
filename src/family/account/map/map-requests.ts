import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'

/** An elder for whom the family has ordered, at the place of the latest visit. */
export interface ElderMapEntry {
  elder_id: number
  elder_name: string
  age: number | null
  lat: number | null
  lng: number | null
  service_title: string | null
  address_detail: string | null
}

export const eldersMap = queryOptions({
  queryKey: ['elders-map'],
  queryFn: () => readList<ElderMapEntry>('/api/v1/family/elders-map'),
})
