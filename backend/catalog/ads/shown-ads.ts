import { hasLeft } from '../../content/content-scope'
import { localTime, minuteOf } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { pick } from '../../core/pick'
import type { AdItem, AdSlot } from '../home-content'
import { offeredItems } from './offered-items'

type Asked = Scene & { request: Request; query: URLSearchParams }

type Placed = Readonly<Omit<AdSlot, 'id'>>

export const cityIdsOf = ({ city_ids, city_id }: Placed) =>
  city_ids ?? (city_id === null ? [] : [city_id])

export const sourceOf = ({ source, city_id }: Placed) =>
  source ?? (city_id === null ? 'hq' : 'city')

export const isApproved = ({ review_status = 'approved' }: Pick<AdSlot, 'review_status'>) =>
  review_status === 'approved'

/** The card of a custom ad draws whole addresses only. */
export function itemView({ request }: Pick<Asked, 'request'>, item: AdItem): AdItem {
  if (!item.custom_data) return item
  const whole = (picture = '') => picture && new URL(picture, request.url).href
  const { coverUrl, richBlocks = [] } = item.custom_data
  const custom_data = {
    ...item.custom_data,
    coverUrl: whole(coverUrl),
    richBlocks: richBlocks.map((block) =>
      block.src ? { ...block, src: whole(block.src) } : block,
    ),
  }
  return { ...item, custom_data }
}

/** The heaviest comes first; among equal weights the city's own, then the newest. */
export const byPrecedence = (a: AdSlot, b: AdSlot) =>
  (b.sort_weight ?? 0) - (a.sort_weight ?? 0) ||
  Number(sourceOf(b) === 'city') - Number(sourceOf(a) === 'city') ||
  b.id - a.id

/** Of the records of one place, what the apps show in a city, or without one. */
export function shownAd(asked: Asked, slots: AdSlot[], cityId: number | undefined) {
  const regionId = Number(asked.query.get('regionId')) || undefined
  const minute = minuteOf(localTime(asked.now))
  const isDue = (start?: string | null, end?: string | null) =>
    (!start || start <= minute) && (!end || minute <= end)
  const present = slots.filter((slot) => !hasLeft(asked.db, slot)).sort(byPrecedence)
  const ofCity = present.filter((one) => cityId !== undefined && cityIdsOf(one).includes(cityId))
  // The one that the city's editor opens.
  const kept = ofCity.find((slot) => sourceOf(slot) === 'city') ?? ofCity[0]
  if (kept?.status === 'closed') return undefined
  const placed = [...ofCity, ...present.filter((one) => cityIdsOf(one).length === 0)]
    .filter((one) => one.status === 'on' && isApproved(one) && isDue(one.start_at, one.end_at))
    .map(({ items, ...slot }) => ({
      ...pick(slot, ['id', 'slot_code', 'title', 'interval_seconds']),
      items: offeredItems({ ...asked, regionId }, items, cityId)
        .filter(({ custom_data: its }) => its?.status !== 'off' && isDue(its?.startAt, its?.endAt))
        .map((item) => itemView(asked, item)),
    }))
  // One whose offers are all gone gives way.
  return placed.find(({ items }) => items.length > 0) ?? placed[0]
}
