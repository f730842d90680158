import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'

export const openedCities = queryOptions({
  queryKey: ['console', 'catalog', 'cities'],
  queryFn: () => readList<{ id: number; name: string }>('/api/v1/admin/catalog/cities'),
})
