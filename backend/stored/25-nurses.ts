import { collection, type Db, type Row } from '../core/store'

interface Settlement extends Row {
  nurse_id?: number
  nurse_name?: string
  orders?: { order_no: string }[]
}

const settlements = collection<Settlement>('medical_settlements')
const works = collection<
  Row & { order_no: string; nurse_id?: number; nurse_name?: string; settlement_id?: number }
>('medical_orders')

/**
 * Whose work a hospital's settlement holds was read from the account, which may be her successor's by now.
 * From here on the settlement says so itself, as its visits do.
 */
export function nameNurses(db: Db) {
  const all = db(works).list()
  for (const { id, nurse_id, orders = [] } of db(settlements).list(
    ({ nurse_name }) => nurse_name === undefined,
  )) {
    const numbers = new Set(orders.map(({ order_no }) => order_no))
    const hers = all.filter(
      (work) =>
        work.nurse_id === nurse_id && (work.settlement_id === id || numbers.has(work.order_no)),
    )
    const names = new Set(hers.flatMap(({ nurse_name }) => nurse_name ?? []))
    if (names.size > 0) db(settlements).update(id, { nurse_name: [...names].join('、') })
  }
}
