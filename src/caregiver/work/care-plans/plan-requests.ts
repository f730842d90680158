import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import type { CarePlan } from '@/domain/care-plans/care-plan'

export const caregiverPlans = (month: string) =>
  queryOptions({
    queryKey: ['caregiver-care-plans', month],
    queryFn: () =>
      readList<CarePlan>('/api/v1/caregiver/care-plans', { query: { month }, at: 'rows' }),
  })
