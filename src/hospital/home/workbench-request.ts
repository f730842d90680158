import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import type { HospitalWorkbench } from './workbench-types'

/** The menu counts by it on every page, so it is read again by itself. */
export const workbench = queryOptions({
  queryKey: ['hospital', 'workbench'],
  queryFn: () => read<HospitalWorkbench>('/api/v1/hospital/workbench'),
  refetchInterval: 30_000,
})
