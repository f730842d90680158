import { isMobile, maskPhone, plainPhone } from '@/core/format/phone-number'
import type { AdminFamilyUserRecord } from '../user-types'

export const STATUS_FILTERS = [
  { key: 'all', label: '全部' },
  { key: 'active', label: '正常' },
  { key: 'banned', label: '封禁中' },
]

export const ATTRIBUTION_FILTERS = [
  { key: 'all', label: '全部' },
  { key: 'assigned', label: '已归属' },
  { key: 'unassigned', label: '未归属' },
]

export const NO_FILTER = { search: '', status: 'all', attribution: 'all' }

export function usersThatFit(
  users: AdminFamilyUserRecord[],
  { search, status, attribution }: typeof NO_FILTER,
) {
  const wanted = plainPhone(search).toLowerCase()
  // Most accounts are given masked numbers, but the caller says the whole one.
  const masked = isMobile(wanted) && maskPhone(wanted)
  return users.filter(
    ({ account_status, city_id, phone, real_name, nickname }) =>
      ['all', account_status].includes(status) &&
      ['all', city_id == null ? 'unassigned' : 'assigned'].includes(attribution) &&
      (phone === masked ||
        [phone, real_name, nickname].some((text) => (text ?? '').toLowerCase().includes(wanted))),
  )
}
