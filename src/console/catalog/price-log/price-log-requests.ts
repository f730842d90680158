import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import type { PriceChangeLog } from './price-log-types'

export type LogFilter = PriceChangeLog['targetType'] | ''

export const priceLogs = (filter: LogFilter) =>
  queryOptions({
    queryKey: ['console', 'catalog', 'price-logs', filter],
    queryFn: () =>
      readList<PriceChangeLog>('/api/v1/admin/catalog/price-logs', {
        query: { targetType: filter },
      }),
  })
