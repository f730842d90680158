import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import type { BehaviorScore } from './behavior-score'

export const behaviorScore = () =>
  queryOptions({
    queryKey: ['behavior-score'],
    queryFn: () => read<BehaviorScore>('/api/v1/caregiver/behavior-score'),
  })
