import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import type { AdminCaregiverRecord } from '../caregiver-record'

/** The first 200 caregivers. Search and filters work on these alone. */
export const caregiverList = queryOptions({
  queryKey: ['console', 'caregivers'],
  queryFn: () =>
    readList<AdminCaregiverRecord>('/api/v1/admin/caregivers', {
      query: { status: 'all', page: 1, pageSize: 200 },
      at: 'rows',
    }),
})
