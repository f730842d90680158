import { createBackend } from '@backend/backend'
import { settlements } from '@backend/caregiver/money/books'
import { clientOf } from '@backend/client'
import { serviceOrders } from '@backend/orders/order-record'
import { type Figure, median } from './bench-steps'
import { Stop } from './command'

const FEW = 100
const MANY = 10_000
/** Enough orders that wait for a caregiver to fill a page, beside a past of any length. */
const WAITING = 20
const ASKED = 41

const DISPATCH_LISTS = {
  'Dispatch list, all': '/orders?page=1&pageSize=20',
  'Dispatch list, waiting': '/orders?status=pending_dispatch&page=1&pageSize=20',
}
const SUMS = { Cockpit: '/dashboard', 'Clearing sheets': '/finance/clearings?page=1&pageSize=20' }

/** A platform with so many orders: some wait, the rest are served and have their clearing sheet. */
function platformWith(count: number) {
  const backend = createBackend()
  backend.transact((db) => {
    const sheets = db(settlements).list({ settle_status: 'settled' }, (one) => !!one.order_id)
    const { id: _, ...waiting } = db(serviceOrders).find({ status: 'pending_dispatch' })!
    for (let at = 0; at < WAITING; at++) {
      db(serviceOrders).insert({ ...waiting, order_no: `QHW${at}` })
    }
    for (let at = db(serviceOrders).count({}); at < count; at++) {
      const { id: _sheet, ...sheet } = sheets[at % sheets.length]!
      const { id: _order, ...served } = db(serviceOrders).get(sheet.order_id)!
      const { id, order_no } = db(serviceOrders).insert({ ...served, order_no: `QH${at}` })
      db(settlements).insert({ ...sheet, order_id: id, order_no })
    }
  })
  const ask = clientOf(backend, { username: 'hq' })
  async function time(path: string) {
    const start = performance.now()
    const { status } = await ask('GET', `/api/v1/admin${path}`)
    if (status !== 200) throw new Stop(`${path} answers ${status}.`)
    return performance.now() - start
  }
  /** How long the machine takes to write all orders out. */
  function writeOut() {
    const start = performance.now()
    backend.transact((db) => JSON.stringify(db(serviceOrders).list({})))
    return performance.now() - start
  }
  return { time, writeOut, close: backend.close }
}

export async function measureBackend(): Promise<Figure[]> {
  const few = platformWith(FEW)
  const many = platformWith(MANY)
  /** Measures both platforms in turns, so that whatever else the machine does meets them alike. */
  async function times(path: string) {
    const short = []
    const long = []
    for (let at = 0; at < ASKED; at++) {
      short.push(await few.time(path))
      long.push(await many.time(path))
    }
    return [median(short), median(long)] as const
  }

  const figures: Figure[] = []
  for (const [name, path] of Object.entries(DISPATCH_LISTS)) {
    const [short, long] = await times(path)
    figures.push(
      { name: `${name}: ${FEW} orders, ms`, value: short },
      { name: `${name}: ${MANY} orders, ms`, value: long },
      { name: `${name}: times as long`, value: long / short, below: 2 },
    )
  }
  const writeOut = median(Array.from({ length: ASKED }, many.writeOut))
  for (const [name, path] of Object.entries(SUMS)) {
    const [, value] = await times(path)
    figures.push({
      name: `${name}: ${MANY} orders, ms`,
      value,
      times: value / writeOut,
      below: 0.4,
    })
  }
  few.close()
  many.close()
  return figures
}
