import { type SettlementRecord, type Split, settlements } from '../caregiver/money/books'
import { sharesOf } from '../catalog/pricing'
import { localDate, localTime } from '../core/clock'
import { cents } from '../core/money'
import { orgs, ownerIn } from '../core/orgs'
import type { Db } from '../core/store'
import { type OrderRecord, visitCents, visitTime } from '../orders/order-record'
import { WHOLE_SHARE } from './share-rules'
import { drawableFrom } from './snapshot'
import { sumOfSplits } from './sums'

/** The caregiver comes first, so that no rounding of the others moves her cent. */
function divide(shared: number, travel_cents: number, weights: number[]): Split {
  const [caregiver = 0, hq_cents = 0, franchisee_cents = 0] = shared
    ? sharesOf(shared, weights)
    : []
  return {
    total_cents: shared + travel_cents,
    hq_cents,
    franchisee_cents,
    travel_cents,
    caregiver_cents: caregiver + travel_cents,
  }
}

/** How the order's next visit is shared, by its snapshot. */
export function splitOf(order: OrderRecord): Split {
  const { caregiver, hq, franchisee } = order.shares
  const total = visitCents(order)
  const travel = Math.min(total, cents(order.travel_fee ?? 0))
  return divide(total - travel, travel, [caregiver, hq, franchisee])
}

/**
 * An order with the shares that were agreed. Once headquarters has taken its city over, it gets the
 * franchisee's as well: there is nobody else left there to whom that could be paid.
 */
export function asShared(db: Db, order: OrderRecord): OrderRecord {
  const { hq, franchisee, caregiver, isFranchise } = order.shares
  if (!isFranchise || db(orgs).get(order.city_id ?? 0)?.isFranchise) return order
  return { ...order, shares: { isFranchise: false, hq: hq + franchisee, franchisee: 0, caregiver } }
}

/** Writes the split of a completed order. Nothing comes back when it has one already. */
export function bookSplit(db: Db, placed: OrderRecord, now: number) {
  const order = asShared(db, placed)
  const { id: order_id, order_no, order_type, city_id, caregiver_id, shares } = order
  if (db(settlements).find({ order_id })) return undefined
  return write(db, {
    order_id,
    order_no,
    ...ownerIn(db, city_id),
    caregiver_id,
    settle_status: 'settled',
    biz: order_type === 'package' || order_type === 'activity' ? order_type : 'service',
    ...splitOf(order),
    profit_ratio: {
      hq: shares.hq / WHOLE_SHARE,
      franchisee: shares.isFranchise ? shares.franchisee / WHOLE_SHARE : null,
      caregiver: shares.caregiver / WHOLE_SHARE,
    },
    commission_rate: shares.commission_rate,
    service_time: order.start_time ?? localTime(visitTime(order) || now),
    drawable_from: drawableFrom(localDate(now), shares.cycle),
    created_at: localTime(now),
  })
}

interface Refunded {
  id: number
  order_id?: number
  /** What was refunded, in yuan. */
  amount: number
}

/**
 * Takes a refund from the parties as they still hold the order's money, so that none falls below 0.
 * The travel subsidy goes last. Money that was never split has no reversal.
 */
export function bookReversal(db: Db, { id: refund_id, order_id, amount }: Refunded, now: number) {
  const records = order_id === undefined ? [] : db(settlements).list({ order_id })
  if (!records[0]) return undefined
  const { id: _, clearing_no, ...split } = records[0]
  const left = sumOfSplits(records)
  const shared = Math.min(cents(amount), left.total_cents - left.travel_cents)
  const weights = [left.caregiver_cents - left.travel_cents, left.hq_cents, left.franchisee_cents]
  return write(db, {
    ...split,
    ...negated(divide(shared, cents(amount) - shared, weights)),
    settle_status: 'reversed',
    refund_id,
    reverses: clearing_no,
    remark: `退款冲正，原结算单 ${clearing_no}`,
    created_at: localTime(now),
  })
}

const negated = (split: Split): Split => ({
  total_cents: 0 - split.total_cents,
  hq_cents: 0 - split.hq_cents,
  franchisee_cents: 0 - split.franchisee_cents,
  caregiver_cents: 0 - split.caregiver_cents,
  travel_cents: 0 - split.travel_cents,
})

function write(db: Db, record: Omit<SettlementRecord, 'id' | 'clearing_no'>) {
  const { id, created_at } = db(settlements).insert({ ...record, clearing_no: '' })
  const day = created_at.slice(2, 10).replaceAll('-', '')
  return db(settlements).update(id, { clearing_no: `QF${day}${String(id).padStart(5, '0')}` })
}

const partiesOf = ({ hq_cents, franchisee_cents, caregiver_cents }: Split) => ({
  hq_cents,
  franchisee_cents,
  caregiver_cents,
})

/** What a refund did to its order's split: `original` − `reversed` = `net`. */
export function reversalOf(db: Db, { id, order_id }: Pick<Refunded, 'id' | 'order_id'>) {
  const records = order_id === undefined ? [] : db(settlements).list({ order_id })
  const at = records.findIndex(({ refund_id }) => refund_id === id)
  const reversal = records[at]
  if (!reversal) return undefined
  return {
    original_clearing_no: reversal.reverses ?? '',
    original: partiesOf(sumOfSplits(records.slice(0, at))),
    reversed: partiesOf(negated(reversal)),
    net: partiesOf(sumOfSplits(records.slice(0, at + 1))),
  }
}
