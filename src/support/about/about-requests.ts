import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'

export const brand = queryOptions({
  queryKey: ['brand'],
  queryFn: () => read<{ app_name?: string; icon_url?: string }>('/api/v1/meta/brand'),
})
