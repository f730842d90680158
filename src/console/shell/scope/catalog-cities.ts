import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'

/** The cities that a console's pickers and filters offer: a bare list, or part of an answer. */
export const catalogCities = queryOptions({
  queryKey: ['console', 'catalog', 'cities'],
  queryFn: () =>
    readList<{ id: number; name: string }>('/api/v1/admin/catalog/cities', {
      at: ['rows', 'cities', 'data'],
    }),
})
