import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import type { SearchStats } from './search-tuning'

export const searchStats = queryOptions({
  queryKey: ['console', 'search-stats'],
  queryFn: () => read<SearchStats>('/api/v1/admin/search/stats'),
})
