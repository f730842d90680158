import { queryOptions } from '@tanstack/react-query'
import { answered, api } from '@/core/api/api'
import type { CaregiverAppointments, CaregiverDispatches } from '../caregiver-order'
import { postStep } from '../work-requests'

export const caregiverDispatches = () =>
  queryOptions({
    queryKey: ['caregiver-dispatches'],
    queryFn: async () => answered(await api<CaregiverDispatches>('/api/v1/caregiver/dispatches')),
  })

export const caregiverAppointments = () =>
  queryOptions({
    queryKey: ['caregiver-appointments'],
    queryFn: async () =>
      answered(await api<CaregiverAppointments>('/api/v1/caregiver/appointments')),
  })

export const allExamsPassed = () =>
  queryOptions({
    queryKey: ['caregiver-exams', 'all-passed'],
    queryFn: async () => {
      type Answer = { exams?: { passed?: boolean }[] } | null
      const exams = (await api<Answer>('/api/v1/caregiver/exams').catch(() => null))?.exams ?? []
      return exams.length > 0 && exams.every(({ passed }) => passed === true)
    },
  })

export const saveOnline = async (online: boolean) =>
  answered(
    await api<object | null>('/api/v1/caregiver/online', { method: 'PUT', body: { online } }),
  )

export const rejectOrder = (id: number, reason: string) => postStep(id, 'reject', { reason })
