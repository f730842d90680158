import { ALL, fits } from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import type { CityAttributionEntity } from './attribution-requests'

const ENTITY_LABELS = new Map(
  Object.entries({
    orders: '订单',
    articles: '文章',
    ads: '广告',
    activities: '活动场次',
    coupons: '优惠券',
    mall_products: '商城商品',
    hk_items: '家政服务项',
    hk_staff: '家政人员',
    support_tickets: '工单',
    notifications: '站内通知',
    elders: '老人档案',
    users: '用户',
    caregivers: '护理员',
    finance_records: '资金流水',
    finance_settlements: '结算单',
  }),
)

export const entityLabel = (key: string) => ENTITY_LABELS.get(key) ?? key

export const ENTITY_FILTERS = [
  { ...ALL, label: '全部实体' },
  { key: 'direct', label: '直连 city_id 列' },
  { key: 'derived', label: '派生关联' },
  { key: 'orphan', label: '存在未归属' },
] as const

export type EntityFilter = (typeof ENTITY_FILTERS)[number]['key']

export const passes = ({ strategy, null_count }: CityAttributionEntity, filter: EntityFilter) =>
  filter === 'orphan' ? null_count > 0 : fits(filter, strategy)

export const attributedCount = ({ total, null_count }: CityAttributionEntity) =>
  Math.max(0, total - null_count)

/** The records of each city, by rising id. A city that is no longer open has no name. */
export const spreadOf = (entity: CityAttributionEntity, names: Record<string, string> = {}) =>
  Object.entries(entity.distinct_cities ?? {})
    .sort(([a], [b]) => Number(a) - Number(b))
    .map(([id, count]) => ({ id, name: entryIn(names, id) ?? `#${id}`, count }))
