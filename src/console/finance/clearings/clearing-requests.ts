import { queryOptions } from '@tanstack/react-query'
import type { Paging } from '@/console/kit'
import { readListed } from '@/core/api/request'
import type { ClearingList } from './clearing-types'

const PATH = '/api/v1/admin/finance/clearings'

type Filters = { status: string; from: string; to: string }

const queryOf = ({ status, from, to }: Filters) => ({ start: from, end: to, status })

export const clearingList = ({ page, pageSize, ...filters }: Filters & Paging) =>
  queryOptions({
    queryKey: ['console', 'finance', 'clearings', { page, pageSize, ...filters }],
    queryFn: () =>
      readListed<ClearingList>(PATH, { query: { page, pageSize, ...queryOf(filters) } }),
  })

export const clearingExport = (filters: Filters) => ({
  path: `${PATH}/export`,
  query: queryOf(filters),
  name: '分账清分.xlsx',
})
