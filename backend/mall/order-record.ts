import type { MallOrder, MallOrderLine } from '@/mall/mall-order'
import { ownOr404 } from '../core/answer'
import { collection, type Db, type Row } from '../core/store'

export interface OrderedLine extends MallOrderLine {
  productId: number
  /** None for a product without SKUs. */
  skuId?: number
  /** In percent, where the product had a rate of its own. */
  commissionRate?: number
}

export interface MallOrderRecord extends Row, Omit<MallOrder, 'logistics' | 'items_snapshot'> {
  accountId: number
  /** Whose prices it has, and who ships it. Without one, headquarters. */
  city_id?: number
  items_snapshot: OrderedLine[]
  /** In yuan and percent, as they were when the order was made. */
  commission_amount: number
  /** None where no franchisee runs the city: the commission is then the whole amount. */
  commission_rate_snapshot?: number
  franchisee_amount: number
  /** The request that waits for a decision while the order is refunding. */
  refund_id?: number
  /** In ms. The carrier's traces follow from it. */
  shipped_at?: number
  /** When the family confirmed the receipt, in ms. */
  received_at?: number
  /** Its family no longer lists it; staff do. */
  is_deleted?: boolean
}

export const mallOrders = collection<MallOrderRecord>('mall_orders', [
  'accountId',
  'status',
  'city_id',
  ['city_id', 'status'],
  'tracking_no',
])

export const ownMallOrder = (db: Db, accountId: number, id: unknown) =>
  ownOr404(
    db(mallOrders).get(Number(id)),
    (order) => order.accountId === accountId && !order.is_deleted,
  )
