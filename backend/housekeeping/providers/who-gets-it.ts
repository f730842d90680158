import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import { catalogItems } from '../../catalog/items'
import { Refusal } from '../../core/answer'
import { accounts } from '../../core/auth'
import type { Db } from '../../core/store'
import type { OrderRecord } from '../../orders/order-record'
import { hkWorkers } from './records'

/** Why an order with housekeeping in it is not for this caregiver. The binding counts as it is now. */
export function housekeepingMisfit(db: Db, accountId: number, order: OrderRecord) {
  const items = order.items_snapshot
    .flatMap(({ id }) => db(catalogItems).get(id) ?? [])
    .filter(({ biz_block }) => biz_block === HOUSEKEEPING_BLOCK)
  if (items.length === 0) return undefined

  const phone = db(accounts).get(accountId)?.phone
  const housekeeper = phone ? db(hkWorkers).find({ phone }) : undefined
  // A cart can join the items of two providers: the order must still reach somebody.
  const providers = items.flatMap(({ hk_provider_id }) => hk_provider_id || [])
  if (providers.length > 0 && !providers.includes(housekeeper?.provider_id ?? 0)) {
    return new Refusal(403, 'OTHER_PROVIDER', '该订单由指定服务商的阿姨承接')
  }
  if (housekeeper?.accept_orders === false) {
    return new Refusal(403, 'HOUSEKEEPING_OFF', '您的家政接单已暂停，请联系平台')
  }
}
