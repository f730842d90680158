import type { ItemDeleteImpact } from '@/console/catalog/catalog-types'
import { goesOn, statusesThat } from '@/core/status/order-status'
import { Refusal } from '../../core/answer'
import type { Area } from '../../core/platform'
import { among, type Db } from '../../core/store'
import { serviceOrders, servicesIn } from '../../orders/order-record'
import { catalogItems, cityServices } from '../items'
import { servicePackages } from '../packages'
import { priceTiers } from '../tiers'
import { CATALOG_EDITORS, deskItem } from './rights'

const ITEM = '/api/v1/admin/catalog/items/:id'

/** A deleted item stays in the store, for the orders that once held it. */
export const deskDeletion: Area = {
  name: 'desk-deletion',
  routes(api) {
    api.get(`${ITEM}/delete-impact`, CATALOG_EDITORS, (call) =>
      impactOf(call.db, deskItem(call).id),
    )

    api.delete(ITEM, { ...CATALOG_EDITORS, action: '删除服务项' }, (call) => {
      const { id, name } = deskItem(call)
      const { activeOrderCount, packageRefs } = impactOf(call.db, id)
      if (activeOrderCount > 0) throw new Refusal(409, 'ITEM_BOOKED', '存在进行中的订单，无法删除')
      if (packageRefs.length > 0) {
        const names = packageRefs.map((one) => one.name).join('、')
        throw new Refusal(409, 'ITEM_IN_PACKAGE', `请先将该服务项移出套餐：${names}`)
      }
      call.db(catalogItems).update(id, { is_deleted: true })
      call.logAs(name)
      return { ok: true }
    })
  },
}

function impactOf(db: Db, itemId: number): ItemDeleteImpact {
  const activeOrderCount = db(serviceOrders).count(
    { status: among(statusesThat(goesOn)) },
    (order) => servicesIn(order).includes(itemId),
  )
  const packageRefs = db(servicePackages)
    .list(({ item_ids }) => item_ids.includes(itemId))
    .map(({ name }) => ({ name }))
  return {
    activeOrderCount,
    regionPricingCount: db(priceTiers).count({ itemId }),
    cityConfigCount: db(cityServices).count({ itemId }),
    packageRefs,
    canDelete: activeOrderCount === 0 && packageRefs.length === 0,
  }
}
