import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { HousekeepingStaffProfile } from '../../showcase/staff-profile'

const STAFF = '/api/v1/admin/hk/staff'
const KEY = ['console', 'hk-staff']

export const staffList = queryOptions({
  queryKey: KEY,
  queryFn: () => readList<HousekeepingStaffProfile>(STAFF),
})

const choicesAt = (address: string) =>
  queryOptions({
    queryKey: [...KEY, address],
    queryFn: () => readList<{ id: number; name: string }>(address),
    select: (records) => records.map(({ id, name }) => ({ key: id, label: name })),
  })

export const cityChoices = choicesAt('/api/v1/admin/catalog/cities')
export const itemChoices = choicesAt('/api/v1/housekeeping/items')

export const saveStaff = (id: number | undefined, body: object) =>
  id ? write(STAFF + path`/${id}`, { method: 'PUT', body }) : write(STAFF, { body })
