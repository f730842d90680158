import { fits } from '@/console/kit'
import type { StatusEntry } from '@/core/status/status'
import type { EntryMode, OverviewRow, RegionIdentity } from './overview-requests'

/** The filters above the cards. */
export type Narrowing = { province: string; city: string; keyword: string }

const distinct = (names: (string | null | undefined)[]) =>
  [...new Set(names.flatMap((name) => name || []))].sort()

export const provincesOf = (rows: RegionIdentity[]) => distinct(rows.map((row) => row.province))

export const citiesOf = (rows: RegionIdentity[], province: string) =>
  province ? distinct(rows.filter((row) => row.province === province).map((row) => row.city)) : []

export function isListed(row: RegionIdentity, { province, city, keyword }: Narrowing) {
  const { region_name, county, master_name, org_name } = row
  const text = [region_name, row.province, row.city, county, master_name, org_name].join(' ')
  return (
    fits(province, row.province) &&
    fits(city, row.city) &&
    text.toLowerCase().includes(keyword.trim().toLowerCase())
  )
}

export function statusOf({ is_enable, master_count }: RegionIdentity): StatusEntry {
  if (!is_enable) return { text: '停用', tone: 'muted' }
  return master_count ? { text: '启用', tone: 'brand' } : { text: '待分配负责人', tone: 'warning' }
}

export function inChargeText({ master_name, master_count = 0 }: RegionIdentity) {
  if (!master_name) return `${master_count} 人`
  return master_count > 1 ? `${master_name} 等${master_count}人` : master_name
}

export const orgText = ({ org_name, org_level }: RegionIdentity) => org_name || org_level || '-'

/** Why a city's back office cannot be entered; nothing when it can. */
export function entryObstacle({ is_enable, master_count }: OverviewRow, mode: EntryMode) {
  if (is_enable && master_count) return undefined
  return is_enable && mode === 'delegate'
    ? '该点位尚未分配负责人，暂未正式开通'
    : '该点位暂未开通后台'
}
