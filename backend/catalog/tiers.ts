import type {
  RegionPriceConfig,
  TierField,
  TierValues,
} from '@/console/catalog/tier-pricing/tier-types'
import { among, collection, type Db, type Row } from '../core/store'
import { openedCities } from '../location/cities'
import { cityOf, pathOf } from '../location/geography'

/** What an item costs in a province, a city or a county. */
export interface PriceTier extends Row, RegionPriceConfig {
  itemId: number
  /** The code of the division. */
  regionId: number
}

export const priceTiers = collection<PriceTier>('price_tiers', ['itemId', 'regionId'])

export const TIER_LABELS: Record<TierField, string> = {
  price: '单次价格',
  monthlyPrice: '包月价格',
  techRate: '平台抽佣',
  techFloor: '护工保底',
  fulfillBase: '基础履约',
  fulfillOvertime: '超时加价',
  fulfillNight: '夜间加价',
  fulfillHoliday: '节假日加价',
  fulfillMaterial: '耗材加价',
  minPrice: '最低限价',
  maxPrice: '最高限价',
  overKmPrice: '超公里加价',
  nightRate: '夜间加价比例',
  holidayRate: '节假日加价比例',
}

export const TIER_FIELDS = Object.keys(TIER_LABELS) as TierField[]

/** Takes of each number the first that is set. */
export const firstSet = (levels: (Partial<TierValues> | undefined)[]) =>
  Object.fromEntries(
    TIER_FIELDS.map((field) => [
      field,
      levels.find((level) => level?.[field] != null)?.[field] ?? null,
    ]),
  ) as TierValues

/** Finds an item's tiers that hold in a city. A county of another city counts as none. */
export function tiersAt(db: Db, cityId?: number, countyId?: number) {
  const opened = cityId === undefined ? undefined : db(openedCities).get(cityId)
  const county = String(countyId)
  const path = !opened
    ? []
    : cityOf(county)?.code === opened.code && pathOf(county).length === 3
      ? pathOf(county)
      : // By way of a district: a municipality has a level between itself and them.
        pathOf(opened.districts[0] ?? opened.code).slice(0, 2)
  const ids = path.map(({ code }) => Number(code))
  const tiers = db(priceTiers).list({ regionId: among(ids), enabled: true })
  return (itemId: number) => {
    const [province, city, county] = ids.map((id) =>
      tiers.find((tier) => tier.itemId === itemId && tier.regionId === id),
    )
    return { province, city, county }
  }
}
