import { queryOptions } from '@tanstack/react-query'
import { catalogCities } from '@/console/shell'
import { create, path, readList, write } from '@/core/api/request'
import type { HousekeepingStaffProfile } from '../../showcase/staff-profile'

const STAFF = '/api/v1/admin/hk/staff'
const KEY = ['console', 'hk-staff']

export const staffList = queryOptions({
  queryKey: KEY,
  queryFn: () => readList<HousekeepingStaffProfile>(STAFF),
})

type Named = { id: number; name: string }

const choicesOf = (records: Named[]) => records.map(({ id, name }) => ({ key: id, label: name }))

export const cityChoices = queryOptions({ ...catalogCities, select: choicesOf })

export const itemChoices = queryOptions({
  queryKey: [...KEY, 'items'],
  queryFn: () => readList<Named>('/api/v1/housekeeping/items'),
  select: choicesOf,
})

export const saveStaff = (id: number | undefined, body: object, version?: string) =>
  id ? write(path`${STAFF}/${id}`, { method: 'PUT', body, version }) : create(STAFF, { body })
