import { queryOptions } from '@tanstack/react-query'
import { readList, write } from '@/core/api/request'
import { type ScheduleSlot, slotsOf, type Week, weekOf } from './week'

const SCHEDULE = '/api/v1/caregiver/schedule'

/**
 * The week as it is saved. A save replaces all of it: no visit may begin with what an earlier one
 * has read.
 */
export const savedWeek = (visit: string) =>
  queryOptions({
    queryKey: ['caregiver-schedule', visit],
    queryFn: async () => weekOf(await readList<ScheduleSlot>(SCHEDULE)),
    gcTime: 0,
  })

export const saveWeek = (week: Week) =>
  write(SCHEDULE, { method: 'PUT', body: { slots: slotsOf(week) } })
