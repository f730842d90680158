import {
  type CurrentCityState,
  formatCityOrgLabel,
  shortCityName,
} from '@/device/city/current-city'
import type { ServiceCity } from '@/device/city/service-city'

interface Known {
  /** The city of the family's address. */
  service: ServiceCity
  /** The city where the phone is. */
  current: CurrentCityState
}

/** The city whose content the home shows; nothing for what holds everywhere. */
export function homeCityOf({ service, current }: Known, hqCity?: { id: number }) {
  if (service.cityId) return service.cityId
  if (hqCity && (service.reason === 'area_not_open' || current.realCityUnauthorized)) {
    return hqCity.id
  }
  return (current.status === 'ok' && current.city?.city_id) || undefined
}

const NOT_OPEN = ' · 暂未开通'

/** What the pill of the header says, and whether it names a city that one may change. */
export function cityLabelOf(
  { service, current }: Known,
  { isGuest = false } = {},
): { text: string; canChange?: boolean } {
  const { city, status, autoSuggest, detectedName } = current
  if (service.reason === 'ok' && service.cityName) {
    return { text: formatCityOrgLabel(service.cityName, service.orgName), canChange: true }
  }
  if (service.reason === 'area_not_open') {
    return { text: (shortCityName(service.cityName) || '外城') + NOT_OPEN }
  }
  if (!autoSuggest) return { text: '请添加服务地址' }
  // Nobody looks for a guest's city before the guest asks for it.
  if (status === 'locating') return { text: isGuest ? '选择城市' : '定位中…' }
  if (status === 'ok' && city?.city_name) {
    return { text: `推荐：${suggestedName(current)}`, canChange: true }
  }
  if (status === 'unsupported' && detectedName) {
    return { text: `推荐：${shortCityName(detectedName)}${NOT_OPEN}` }
  }
  return { text: '定位不准·点此重定位' }
}

function suggestedName({ city, realCityUnauthorized }: CurrentCityState) {
  if (realCityUnauthorized) return shortCityName(city?.city_name) + NOT_OPEN
  if (city?.degraded) return `IP定位：${city.city_name}`
  return formatCityOrgLabel(city?.city_name, city?.orgName)
}

export interface CityNotice {
  key: 'ip' | 'not-opened' | 'mismatch' | 'server'
  title: string
  text?: string
  action?: { label: string; does: 'locate' | 'choose' }
}

const NATIONWIDE = '以下为全国通用服务展示（可浏览，暂不能下单）。'

/** What the family should know about its city before it books, most pressing first. */
export function cityNoticesOf({ service, current }: Known, notOpen?: string): CityNotice[] {
  const { city, status, autoSuggest, realCityUnauthorized, detectedName } = current
  // What was said about the last city stands while it is looked for once more.
  const isLocated = status === 'ok' || (status === 'locating' && city !== null)
  const notices: CityNotice[] = []
  if (isLocated && city?.degraded && city.city_id) {
    notices.push({
      key: 'ip',
      title: `IP 定位不够准确，已为您推荐「${shortCityName(city.city_name)}」`,
      action: { label: status === 'locating' ? '定位中…' : '重新定位', does: 'locate' },
    })
  }
  // Who has an address that is served reads of its city, and may order there from anywhere.
  if (service.reason !== 'ok' && realCityUnauthorized && detectedName) {
    const title = `${shortCityName(detectedName)} 暂未开通服务`
    notices.push({ key: 'not-opened', title, text: NATIONWIDE })
  }
  const here = shortCityName(city?.city_name)
  const there = shortCityName(service.cityName)
  const differs = city?.city_id && service.cityId && city.city_id !== service.cityId
  if (autoSuggest && isLocated && differs && here && there) {
    notices.push({
      key: 'mismatch',
      title: '定位城市与服务地址不一致',
      text: `定位在 ${here}，但服务地址在 ${there}，当前按 ${there} 提供服务。`,
      action: { label: '切换城市', does: 'choose' },
    })
  }
  if (notOpen) {
    notices.push({
      key: 'server',
      title: notOpen,
      text: NATIONWIDE,
      action: { label: '切换已开通城市', does: 'choose' },
    })
  }
  return notices
}
