import { dedupRegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import type { AuthLocationRecord } from '../user-types'

type Location = AuthLocationRecord | null | undefined

export const NOT_COLLECTED = '—（未采集）'

const LOC_SOURCE_LABEL = new Map([
  ['gps', 'GPS定位'],
  ['GPS', 'GPS定位'],
  ['wifi', 'WiFi定位'],
  ['WiFi', 'WiFi定位'],
  ['cell', '基站定位'],
  ['base_station', '基站定位'],
  ['gsm', '基站定位'],
  ['network', '网络定位'],
  ['ip', 'IP 参考定位（精度较低）'],
  ['IP', 'IP 参考定位（精度较低）'],
])

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

export function formatLocationFull(loc: Location) {
  const [province, city, district] = [loc?.province, loc?.city, loc?.district].map(trimmed)
  const own = (text: unknown) =>
    stripAddressRegionPrefix(trimmed(text), { province, city, district })
  const isRegion = [province, city, district].includes(trimmed(loc?.township))
  const parts = [
    ...dedupRegionParts(province, city, district),
    isRegion ? '' : own(loc?.township),
    own(loc?.detail),
  ]
  return parts.filter(Boolean).join('·') || NOT_COLLECTED
}

export function formatLatLng(loc: Location) {
  if (loc?.lat == null && loc?.lng == null && loc?.location_visible === false) return '仅授权可见'
  const degrees = [loc?.lat, loc?.lng].map((one) => (Number.isFinite(one) ? one!.toFixed(4) : '-'))
  return degrees.every((one) => one === '-') ? NOT_COLLECTED : degrees.join(', ')
}

export function formatLocSource(loc: Location) {
  const source = typeof loc?.source === 'string' ? loc.source : ''
  return LOC_SOURCE_LABEL.get(source) ?? (source || NOT_COLLECTED)
}

export type LocationKind = 'register' | 'login'

export function locationRelation(one: unknown, other: unknown, kind: LocationKind = 'login') {
  if (!trimmed(one) || !trimmed(other)) return '—'
  if (trimmed(one) === trimmed(other)) return '本地'
  return kind === 'register' ? '异地注册 · 正常' : '异地登录 · 正常'
}
