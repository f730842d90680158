import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'

/** The caregiver's own record. */
export interface CaregiverMe {
  id: number
  name?: string
  nickname?: string
  /** A key of `CG_STATUS`. */
  status?: string
  id_verified?: boolean
  face_check_status?: string
  city_id?: number | null
}

export const caregiverMe = () =>
  queryOptions({
    queryKey: ['caregiver-me'],
    queryFn: () => read<CaregiverMe>('/api/v1/caregiver/me'),
  })
