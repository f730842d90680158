import { safeObject } from '@/core/format/safe'
import { asPath } from '@/core/router/params'
import type { Path } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import { type CurrentCityState, shortCityName } from '@/device/city/current-city'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import type { AdSlotItem } from '@/domain/home/blocks/ad-slot'
import { appPathOf, slotItemDestination } from '@/domain/home/home-links'
import type { HousekeepingItem } from '../housekeeping-item'

const BLOCK_ICONS: IconName[] = [
  ...(['broom', 'spray-can-sparkles', 'user-group', 'baby', 'hand-holding-heart'] as const),
  ...(['screwdriver-wrench', 'truck-fast', 'shirt', 'basket-shopping', 'brush', 'soap'] as const),
  ...(['bucket', 'wand-magic-sparkles', 'blender', 'fan', 'wind', 'droplet', 'pump-soap'] as const),
]

export const blockIcon = (icon: string) => BLOCK_ICONS.find((name) => name === icon) ?? 'shapes'

type Searched = Pick<HousekeepingItem, 'id' | 'name' | 'sort' | 'sub_type' | 'hk_block'>

/** Finds a term, in groups. An item stands in one of them: by name, else by tag, else by block. */
export function searchZone<Item extends Searched>(
  term: string,
  items: Item[],
  blocks: Pick<HousekeepingBlock, 'key' | 'name'>[],
) {
  const block = blocks.find(({ name }) => name.includes(term))
  const foundBy = ({ name, sub_type, hk_block }: Item) => {
    if (name.includes(term)) return 'name'
    if (sub_type?.includes(term)) return 'tag'
    return block && hk_block === block.key ? 'block' : undefined
  }
  const sorted = [...items].sort((a, b) => (a.sort ?? 9999) - (b.sort ?? 9999) || a.id - b.id)
  return Object.entries({ name: '服务名称', block: `分类 · ${block?.name}`, tag: '服务标签' })
    .map(([by, label]) => ({ label, hits: sorted.filter((item) => foundBy(item) === by) }))
    .filter(({ hits }) => hits.length > 0)
}

/**
 * Puts a term before those that were searched for, ten at most. `stored` is whatever the device has
 * kept.
 */
export function historyWith(term: string, stored: unknown): string[] {
  const old = Array.isArray(stored) ? stored.filter((one) => typeof one === 'string') : []
  return [...new Set([term, ...old])].slice(0, 10)
}

type Located = Pick<CurrentCityState, 'status' | 'city' | 'detectedName'>

/** Says which city is shown. `fallback` is that of the family's service address. */
export function cityLine({ status, city, detectedName }: Located, fallback: string | null) {
  if (status === 'ok') {
    const isRough = city && !city.precise && !city.manual
    const suffix = isRough ? (city.degraded ? '·粗略定位' : '·粗略') : ''
    return { text: shortCityName(city?.city_name || fallback || '全国') + suffix, isKnown: true }
  }
  if (status === 'unsupported' && detectedName) {
    return { text: `推荐：${shortCityName(detectedName)} · 暂未开通` }
  }
  return { text: status === 'locating' ? '定位中…' : '定位失败·点击选择城市' }
}

type BannerTarget = { path: Path; params?: Record<string, string> } | { webPage: string }

/** Where a banner leads, if anywhere. Only a composed one may lead out of the app. */
export function bannerTarget(banner: AdSlotItem): BannerTarget | undefined {
  if (banner.item_type !== 'custom') {
    return familyLink(String(banner.link_url ?? '')) ?? pickedTarget(banner)
  }
  const { jumpType, jumpTarget } = safeObject(banner.custom_data)
  const target = String(jumpTarget ?? '')
  if (jumpType === 'external') return /^https?:\/\//i.test(target) ? { webPage: target } : undefined
  if (jumpType !== 'internal') return undefined
  if (target.startsWith('/')) return familyLink(target)
  const path = appPathOf(target)
  return path && { path }
}

/** The article, product or service that was picked for a banner in the ads' editor. */
function pickedTarget(banner: AdSlotItem): BannerTarget | undefined {
  const to = slotItemDestination({ ...banner, link_url: '' })
  return to && 'path' in to ? { path: to.path } : undefined
}

function familyLink(link: string): BannerTarget | undefined {
  const [route = '', query = ''] = link.split('?')
  const path = route.startsWith('/family/') ? asPath(route) : undefined
  return path && { path, params: Object.fromEntries(query.split('&').flatMap(parameterOf)) }
}

function parameterOf(piece: string) {
  const [name, value] = piece.split('=')
  try {
    return name && value ? [[decodeURIComponent(name), decodeURIComponent(value)]] : []
  } catch {
    return []
  }
}
