import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import type { HousekeepingItem } from '@/housekeeping/housekeeping-item'
import { hkBlocks, shownBlocks, zoneItems } from '../catalog/housekeeping-zone'
import { itemsAsked, itemsOnSale } from '../catalog/items'
import { contentOf } from '../catalog/shown-offer'
import { Refusal } from '../core/answer'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { versionOf } from '../core/versions'
import { hkProviders } from './providers/records'

/**
 * A housekeeping item that is on sale, or 404. It may stand in no block: a housekeeper's page or a
 * chat leads to it.
 */
export function housekeepingItemOnSale(db: Db, id: unknown, onSale = itemsOnSale(db)) {
  const item = onSale.find((one) => one.id === Number(id))
  if (item?.biz_block !== HOUSEKEEPING_BLOCK)
    throw new Refusal(404, 'NOT_FOUND', '该服务已下架或不存在')
  return item
}

/** An item with its description as the line under its name. */
const withSubtitle = (item: CatalogItem): HousekeepingItem => ({
  ...item,
  subtitle: item.description,
})

/** What families and guests read of housekeeping. */
export const housekeepingZone: Area = {
  name: 'housekeeping-zone',
  routes(api) {
    api.get('/api/v1/housekeeping/blocks', 'public', ({ db, query }) => {
      const items = zoneItems(db, itemsAsked(db, query))
      return shownBlocks(db).map(
        (block): HousekeepingBlock => ({
          ...pick(block, ['key', 'name', 'icon', 'subtitle', 'sort', 'visible']),
          item_count: items.filter(({ hk_block }) => hk_block === block.key).length,
        }),
      )
    })

    // The items of one block. A request without a block gets all of them, to choose what a
    // housekeeper does.
    api.get('/api/v1/housekeeping/items', 'public', ({ db, query }) => {
      const block = query.get('block')
      const onSale = itemsAsked(db, query)
      const items =
        block === null
          ? onSale.filter(({ biz_block }) => biz_block === HOUSEKEEPING_BLOCK)
          : zoneItems(db, onSale).filter(({ hk_block }) => hk_block === block)
      return items.map(withSubtitle)
    })

    api.get(
      '/api/v1/housekeeping/items/:id',
      'public',
      ({ db, params, query }): HousekeepingItem => {
        const item = housekeepingItemOnSale(db, params.id, itemsAsked(db, query))
        const provider = db(hkProviders).get(item.hk_provider_id ?? 0)
        return {
          ...withSubtitle(item),
          version: versionOf(contentOf(item)),
          supports_monthly: item.support_monthly,
          block_name: db(hkBlocks).find({ key: item.hk_block ?? '', visible: true })?.name,
          provider_name: provider?.company_name,
          provider_code: provider?.code,
        }
      },
    )
  },
}
