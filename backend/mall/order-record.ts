import { isCalledOff, type MallOrderStatus } from '@/core/status/mall-status'
import type { MallOrderLine } from '@/mall/mall-order'
import { ownOr404 } from '../core/answer'
import type { Owner } from '../core/orgs'
import { pick } from '../core/pick'
import { collection, type Db, type Row } from '../core/store'
import { mallProducts } from './product-record'

export interface OrderedLine extends MallOrderLine {
  productId: number
  skuId: number
  /** In percent, where the product had a rate of its own. */
  commissionRate?: number
}

export interface MallOrderRecord extends Row, Owner {
  accountId: number
  order_no: string
  status: MallOrderStatus
  created_at: string
  /** Whose prices it has, and who ships it. Without one, headquarters. */
  city_id?: number
  items_snapshot: OrderedLine[]
  remark?: string
  receiver_name: string
  receiver_phone: string
  receiver_address: string
  /**
   * In yuan and percent, like what follows, as they were when the order was made. A refund changes
   * none of them: it counts against the day on which it was paid.
   */
  total_amount: number
  freight_amount?: number
  discount_amount?: number
  commission_amount: number
  /** None where no franchisee runs the city: the commission is then the whole amount. */
  commission_rate_snapshot?: number
  franchisee_amount: number
  /** The request that waits for a decision while the order is refunding. */
  refund_id?: number
  tracking_company?: string
  tracking_no?: string
  paid_at?: string
  refunded_at?: string
  /**
   * Set when the order was paid back after it was sent, and its goods are not back in the stock.
   */
  awaits_return?: boolean
  /** In ms. The carrier's traces follow from it. */
  shipped_at?: number
  /** When the family confirmed the receipt, in ms. */
  received_at?: number
  /** Set when the family has deleted the order from its list; staff still see it. */
  is_deleted?: boolean
}

export const mallOrders = collection<MallOrderRecord>('mall_orders', [
  'accountId',
  'status',
  'city_id',
  ['city_id', 'status'],
  'operator_id',
  'tracking_no',
])

/** The status of an order that is no longer to be paid back: what was sent is not sent again. */
export const statusWithoutRefund = ({ tracking_no, received_at }: MallOrderRecord) =>
  received_at !== undefined ? 'completed' : tracking_no ? 'shipped' : 'pending_shipment'

/** Who shares what an order still brings in: nobody, when it was called off or paid back. */
export const goodsShares = (order: MallOrderRecord) => ({
  ...pick(order, ['commission_amount', 'commission_rate_snapshot', 'franchisee_amount']),
  ...(isCalledOff(order) && {
    commission_amount: 0,
    franchisee_amount: 0,
  }),
})

export const ownMallOrder = (db: Db, accountId: number, id: unknown) =>
  ownOr404(
    db(mallOrders).get(Number(id)),
    (order) => order.accountId === accountId && !order.is_deleted,
  )

/** The first-experience products that a family has, or holds with an unpaid order. */
export function boughtExperiences(db: Db, accountId: number) {
  const ordered = db(mallOrders)
    .list({ accountId }, (order) => !isCalledOff(order))
    .flatMap(({ items_snapshot }) => items_snapshot.map(({ productId }) => productId))
  return [...new Set(ordered)].filter((id) => db(mallProducts).get(id)?.is_first_experience)
}
