import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'

export interface MemberSummary {
  level?: { key?: string; name?: string }
  doneOrders?: number
  points?: number
  benefits?: { text: string; unlocked?: boolean }[]
}

export const memberSummary = queryOptions({
  queryKey: ['family-member'],
  queryFn: () => read<MemberSummary>('/api/v1/family/member'),
})
