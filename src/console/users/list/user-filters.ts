import { ALL, fits } from '@/console/kit'
import { isMobile, maskPhone, plainPhone } from '@/core/format/phone-number'
import type { AdminFamilyUserRecord } from '../user-types'

export const STATUS_FILTERS = [
  ALL,
  { key: 'active', label: '正常' },
  { key: 'banned', label: '封禁中' },
]

export const ATTRIBUTION_FILTERS = [
  ALL,
  { key: 'assigned', label: '已归属' },
  { key: 'unassigned', label: '未归属' },
]

export const NO_FILTERS = { search: '', status: '', attribution: '' }

export function usersThatFit(
  users: AdminFamilyUserRecord[],
  { search, status, attribution }: typeof NO_FILTERS,
) {
  const wanted = plainPhone(search).toLowerCase()
  // A whole number can be searched for: most accounts are given masked ones, but the caller says
  // the whole one.
  const masked = isMobile(wanted) && maskPhone(wanted)
  return users.filter(
    ({ account_status, city_id, phone, real_name, nickname }) =>
      fits(status, account_status) &&
      fits(attribution, city_id == null ? 'unassigned' : 'assigned') &&
      (phone === masked ||
        [phone, real_name, nickname].some((text) => (text ?? '').toLowerCase().includes(wanted))),
  )
}
