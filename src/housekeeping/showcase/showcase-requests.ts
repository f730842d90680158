import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { path, readList, readOptional } from '@/core/api/request'
import type { HousekeepingStaffProfile } from './staff-profile'

const STAFF = '/api/v1/housekeeping/staff'

export const showcaseStaff = (city_id: number | null) =>
  queryOptions({
    queryKey: ['hk-staff', city_id],
    queryFn: () => readList<HousekeepingStaffProfile>(STAFF, { query: { city_id } }),
    placeholderData: keepPreviousData,
  })

/** One housekeeper; null where there is nobody to show. */
export const showcaseProfile = (id: number | undefined) =>
  queryOptions({
    queryKey: ['hk-staff-profile', id],
    queryFn: () => (id ? readOptional<HousekeepingStaffProfile>(path`${STAFF}/${id}`) : null),
  })
