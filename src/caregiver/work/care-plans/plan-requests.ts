import { queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { CarePlan } from '@/domain/care-plans/care-plan'

export const caregiverPlans = (month: string) =>
  queryOptions({
    queryKey: ['caregiver-care-plans', month],
    async queryFn() {
      const path = `/api/v1/caregiver/care-plans?month=${encodeURIComponent(month)}`
      return safeArray((await api<{ rows?: CarePlan[] } | null>(path))?.rows)
    },
  })
