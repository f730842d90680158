import { collection, type Db, type Row } from '../core/store'

const reviews = collection<
  Row & { caregiver_id?: number; order_no: string; is_anonymous: boolean }
>('order_reviews')
const scoreLogs = collection<Row & { reason: string }>('behavior_score_logs')

/** The log of a caregiver's score named the order of an anonymous review, and with it the home. */
export function hideReviewed(db: Db) {
  const anonymous = db(reviews).list(({ is_anonymous, caregiver_id }) =>
    Boolean(is_anonymous && caregiver_id),
  )
  const orders = new Set(anonymous.map(({ order_no }) => order_no))
  for (const { id, reason } of db(scoreLogs).list()) {
    const [, order_no = '', rest] = /^订单 (\S+) (获得 .*)$/.exec(reason) ?? []
    if (rest && orders.has(order_no)) db(scoreLogs).update(id, { reason: rest })
  }
}
