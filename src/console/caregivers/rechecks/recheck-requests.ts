import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'
import type {
  LivenessDispatchCandidate,
  LivenessDispatchTask,
  LivenessReviews,
  LivenessRules,
} from './recheck-types'

const REVIEWS = '/api/v1/admin/liveness/review'
const DISPATCHES = '/api/v1/admin/liveness/dispatches'

const KEY = ['console', 'rechecks']

export const recheckReviews = queryOptions({
  queryKey: [...KEY, 'reviews'],
  queryFn: () => read<LivenessReviews>(REVIEWS, { query: { status: 'all' } }),
})

export const approveRecheck = (id: number) =>
  write(path`${REVIEWS}/${id}`, { body: { approve: true } })

export const rejectRecheck = ({ id, reason }: { id: number; reason: string }) =>
  write(path`${REVIEWS}/${id}`, { body: { approve: false, reason } })

export const recheckRules = queryOptions({
  queryKey: [...KEY, 'rules'],
  queryFn: () => read<LivenessRules>('/api/v1/admin/liveness/rules'),
  // Leaving a field saves all of them: those of an earlier visit must not be there to be saved.
  gcTime: 0,
})

/** Changes some of the rules, as they stand on the screen. The backend takes only all of them. */
export async function changeRecheckRules(changes: LivenessRules) {
  const { version, ...rules } = queryClient.getQueryData(recheckRules.queryKey) ?? {}
  const body = { ...rules, ...changes }
  const saved = await write<LivenessRules>('/api/v1/admin/liveness/rules', {
    method: 'PUT',
    body,
    version,
  })
  queryClient.setQueryData(recheckRules.queryKey, (old) => old && { ...body, ...saved })
}

export const recheckCandidates = queryOptions({
  queryKey: [...KEY, 'candidates'],
  queryFn: () => readList<LivenessDispatchCandidate>('/api/v1/admin/liveness/caregivers'),
})

export const recheckTasks = queryOptions({
  queryKey: [...KEY, 'tasks'],
  queryFn: () => readList<LivenessDispatchTask>(DISPATCHES),
})

export const dispatchRechecks = (body: {
  caregiverIds: number[]
  reason: string
  deadlineHours: number
}) =>
  write<{ dispatched: number; skipped?: number }>('/api/v1/admin/liveness/dispatch', {
    body,
    needs: 'dispatched',
  })

export const cancelRecheckTask = (id: number) =>
  write(path`${DISPATCHES}/${id}/cancel`, { method: 'PUT' })
