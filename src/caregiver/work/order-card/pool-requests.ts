import { queryOptions } from '@tanstack/react-query'
import { read, readList, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'
import type { CaregiverAppointments, CaregiverDispatches } from '../caregiver-order'
import { caregiverHall, postStep } from '../work-requests'

export const caregiverDispatches = () =>
  queryOptions({
    queryKey: ['caregiver-dispatches'],
    queryFn: () => read<CaregiverDispatches>('/api/v1/caregiver/dispatches'),
  })

export const caregiverAppointments = () =>
  queryOptions({
    queryKey: ['caregiver-appointments'],
    queryFn: () => read<CaregiverAppointments>('/api/v1/caregiver/appointments'),
  })

export const allExamsPassed = () =>
  queryOptions({
    queryKey: ['caregiver-exams', 'all-passed'],
    queryFn: async () => {
      const exams = await readList<{ passed?: boolean }>('/api/v1/caregiver/exams', { at: 'exams' })
      return exams.length > 0 && exams.every(({ passed }) => passed === true)
    },
  })

export async function saveOnline(online: boolean) {
  await write('/api/v1/caregiver/online', { method: 'PUT', body: { online } })
  // The switch must not jump back until the hall has been read again.
  queryClient.setQueryData(caregiverHall().queryKey, (old) => old && { ...old, isOnline: online })
}

export const rejectOrder = (id: number, reason: string) => postStep(id, 'reject', { reason })
