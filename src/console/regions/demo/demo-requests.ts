import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import type { DivisionNode } from '@/device/places/region-requests'

/** The provinces, read past the pickers' cache: it tells whether the source answers now. */
export const topDivisions = queryOptions({
  queryKey: ['admin', 'division-source'],
  queryFn: () => readList<DivisionNode>('/api/v1/regions'),
})
