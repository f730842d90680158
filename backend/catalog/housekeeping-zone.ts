import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { HousekeepingBlock, HousekeepingSubcategory } from '@/domain/catalog/housekeeping'
import { bySort } from '../core/paging'
import { pick } from '../core/pick'
import { collection, type Db, type Row } from '../core/store'
import { catalogItems, itemsOnSale } from './items'

export interface BlockRecord extends Row {
  key: string
  name: string
  icon: string
  subtitle: string
  sort: number
  visible: boolean
}

interface SubcategoryRecord extends Row {
  name: string
  sort: number
  status: 'on' | 'off'
}

export const hkBlocks = collection<BlockRecord>('hk_blocks')
export const hkSubcategories = collection<SubcategoryRecord>('hk_subcategories')

/** The items of the housekeeping zone, on sale or not, but not the deleted ones. */
export const housekeepingItems = (db: Db) =>
  db(catalogItems).list(
    ({ biz_block, is_deleted }) => biz_block === HOUSEKEEPING_BLOCK && !is_deleted,
  )

export const shownBlocks = (db: Db) => db(hkBlocks).list({ visible: true }).sort(bySort)

/** Of what is on sale, what stands in a block that families see, in the zone's order. */
export function zoneItems(db: Db, onSale = itemsOnSale(db)) {
  const keys = shownBlocks(db).map(({ key }) => key)
  return onSale
    .filter(
      ({ biz_block, hk_block }) =>
        biz_block === HOUSEKEEPING_BLOCK && keys.includes(hk_block ?? ''),
    )
    .sort((a, b) => (a.sort ?? 9999) - (b.sort ?? 9999) || a.id - b.id)
}

/** All blocks in their order, the hidden ones too, as the consoles count them. */
export function blocksWithCounts(db: Db): HousekeepingBlock[] {
  const items = housekeepingItems(db)
  return db(hkBlocks)
    .list()
    .sort(bySort)
    .map((block) => {
      const mounted = items.filter(({ hk_block }) => hk_block === block.key)
      return {
        ...pick(block, ['key', 'name', 'icon', 'subtitle', 'sort', 'visible']),
        item_count: mounted.length,
        item_on_count: mounted.filter(({ status }) => status === 'on').length,
      }
    })
}

export function subcategoriesWithCounts(db: Db): HousekeepingSubcategory[] {
  const items = housekeepingItems(db)
  return db(hkSubcategories)
    .list()
    .sort(bySort)
    .map((subcategory) => ({
      ...pick(subcategory, ['name', 'sort', 'status']),
      itemCount: items.filter(({ sub_type }) => sub_type === subcategory.name).length,
    }))
}
