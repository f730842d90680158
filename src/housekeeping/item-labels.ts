import { serverNow } from '@/core/api/server-clock'
import { dotted, momentOf } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'
import type { HousekeepingItem } from './housekeeping-item'

export const GONE = '该服务已下架或不存在'

const HK_ARCHIVE_LABEL = new Map<string | undefined, string>([
  ['elder_care', '长者档案'],
  ['housekeeping', '家政档案'],
  ['maternity', '母婴档案'],
  ['repair_move', '维修搬家档案'],
])

export const archiveLabel = ({ archive_type }: HousekeepingItem) =>
  HK_ARCHIVE_LABEL.get(archive_type)

/** The kind of profile that tells whoever comes of the home; care has its elder's instead. */
export const profileTypeOf = ({ archive_type: type }: HousekeepingItem) =>
  type === 'none' || type === 'elder_care' ? undefined : type

/** Whether an agency does the work: the family leaves its number, and a butler finds somebody. */
export const isAgency = ({ service_kind }: HousekeepingItem) => service_kind === 'agency'

export const bookLabel = (item: HousekeepingItem) => (isAgency(item) ? '免费咨询' : '立即预约')

const NEW_FOR = 7 * 86_400_000
/**
 * The time by which badges are judged. It is taken once: none goes away under the reader's eyes.
 */
const LOADED_AT = serverNow()

export function badgeOf(
  { badge, is_hot, created_at }: Pick<HousekeepingItem, 'badge' | 'is_hot' | 'created_at'>,
  now = LOADED_AT,
): StatusEntry | undefined {
  if (badge === 'hot' || is_hot) return { text: '热门', tone: 'orange' }
  if (badge === 'new' || now - momentOf(created_at ?? '') < NEW_FOR) {
    return { text: '上新', tone: 'teal' }
  }
  return badge === 'free_consult' ? { text: '免费咨询', tone: 'navy' } : undefined
}

type Priced = Pick<HousekeepingItem, 'price' | 'start_price' | 'pricing_unit'>

/** The least that an item costs, in yuan, and what for. */
export const fromPrice = ({ price, start_price, pricing_unit: unit }: Priced) => ({
  amount: Number(start_price) > 0 ? Number(start_price) : Number(price),
  suffix: unit === 'per_hour' ? '/小时起' : unit === 'per_sqm' ? '/平米起' : '起',
})

export const metaLine = (item: HousekeepingItem) =>
  dotted(
    item.duration_min && `${item.duration_min}分钟`,
    item.worker_type,
    isAgency(item) ? '居间预约' : '即时上门',
  )
