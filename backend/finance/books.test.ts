import { createBackend } from '../backend'
import { type SettlementRecord, settlements } from '../caregiver/money/books'
import { withdrawals } from '../caregiver/money/withdrawal-record'
import { cellsIn, clientOf } from '../client'
import { serviceOrders } from '../orders/order-record'
import { refunds } from '../payments/refunds'
import { bookReversal, bookSplit, reversalOf } from './splits'

const NOW = Date.parse('2026-05-01T09:30:00+08:00')
const CLEARINGS = '/api/v1/admin/finance/clearings'

function world({ months = true } = {}) {
  const backend = createBackend({ now: () => NOW })
  if (months) backend.levers.addTwoMonths(undefined)
  const ask = (query: string, username = 'hq-finance') =>
    clientOf(backend, { username })('GET', `${CLEARINGS}?${query}`)
  const get = async (query: string, username?: string) => (await ask(query, username)).body
  return { backend, ask, get, check: () => backend.levers.checkBooks(undefined) }
}

const partsOf = (one?: Pick<SettlementRecord, `${'hq' | 'franchisee' | 'caregiver'}_cents`>) => [
  one?.hq_cents,
  one?.franchisee_cents,
  one?.caregiver_cents,
]

test.each([
  ['a round amount', 200, 0, 50, [3000, 4000, 13_000], [2250, 3000, 9750]],
  ['odd cents', 100.01, 0, 33.33, [1500, 2000, 6501], [1001, 1333, 4334]],
  ['a travel subsidy, which stays hers', 122, 22, 100, [1500, 2000, 8700], [0, 0, 2200]],
  ['more back than was shared', 122, 22, 110, [1500, 2000, 8700], [0, 0, 1200]],
  ['a single cent', 0.01, 0, 0.01, [0, 0, 1], [0, 0, 0]],
])('a split and its reversal: %s', (_, total_amount, travel_fee, amount, split, net) => {
  world({ months: false }).backend.transact((db) => {
    const shares = { isFranchise: true, hq: 1500, franchisee: 2000, caregiver: 6500 }
    const order = db(serviceOrders).update(4, { city_id: 2, total_amount, travel_fee, shares })
    const refund = { id: 99, order_id: 4, amount }
    expect(bookReversal(db, refund, NOW)).toBeUndefined()
    expect(partsOf(bookSplit(db, order, NOW))).toEqual(split)
    expect(bookSplit(db, order, NOW)).toBeUndefined()
    expect(bookReversal(db, refund, NOW)?.total_cents).toBe(-Math.round(amount * 100))
    expect(partsOf(reversalOf(db, refund)?.original)).toEqual(split)
    expect(partsOf(reversalOf(db, refund)?.net)).toEqual(net)
  })
})

test('the books of the seed and of all sample data agree', () => {
  const { backend, check } = world()
  backend.levers.addTwoMonths(undefined)
  backend.levers.addQualityCases(undefined)
  check()
  const activities = backend.transact((db) => db(settlements).list({ biz: 'activity' }))
  // The caregiver's share goes to whoever runs the city.
  expect(activities.slice(0, 2).map(({ profit_ratio }) => profit_ratio)).toEqual([
    { hq: 1, franchisee: null, caregiver: 0 },
    { hq: 0.15, franchisee: 0.85, caregiver: 0 },
  ])
})

test.each([
  ['shares and total', 'settlements', { hq_cents: 1 }],
  ['cities and country', 'settlements', { city_id: 99 }],
  ['paid and accounted for', 'payments', { amount: 167.99 }],
  ['reversal and refund', 'refunds', { amount: 0.01 }],
  ['her ledger', 'withdrawals', { status: 'approved' }],
])('the check finds a fault: %s', (fault, name, changes) => {
  const { backend, check } = world({ months: name === 'refunds' })
  const reversed = backend.transact((db) => db(refunds).find({ type: 'incomplete_items' }))
  backend.levers.changeRecord({ name, id: name === 'refunds' ? reversed!.id : 1, changes })
  expect(check).toThrow(fault)
})

test('pages, summary, cities and the export tell the same total', async () => {
  const { backend, get, ask } = world()
  const range = 'start=2026-03-10&end=2026-04-19'
  const { total, summary, list } = await get(`page=1&${range}`)
  const rows: SettlementRecord[] = [...list, ...(await get(`page=2&${range}`)).list]
  expect([list.length, rows.length]).toEqual([20, total])
  expect(rows.at(0)?.created_at).toMatch(/^2026-04-19/)
  expect(rows.at(-1)?.created_at).toMatch(/^2026-03-10/)
  expect(rows.reduce((sum, one) => sum + one.total_cents, 0)).toBe(summary.settled_total_cents)
  expect(summary).toMatchObject({ reversed_count: 4, settled_count: total - 4, pending_count: 0 })

  const ofCity = async (id: number) => (await get(`${range}&cityId=${id}`)).summary
  expect((await ofCity(1)).settled_total_cents + (await ofCity(2)).settled_total_cents).toBe(
    summary.settled_total_cents,
  )

  const { token } = backend.levers.signIn({ username: 'chongqing-finance' })
  const file = await backend.fetch(
    new Request(`http://localhost${CLEARINGS}/export?${range}`, {
      headers: { authorization: `Bearer ${token}` },
    }),
  )
  const sheet = await cellsIn(file)
  expect(Number(sheet.at(-1)?.[3])).toBe((await ofCity(2)).settled_total_cents / 100)
  expect((await get('cityId=1', 'chongqing-finance')).list).toEqual([])
  expect((await ask('start=2026-02-30')).status).toBe(400)
})

test('a sheet is withdrawn once paid withdrawals cover the whole of it', async () => {
  const { backend, get } = world({ months: false })
  const covered = async (amount_cents: number, paid = true) => {
    backend.transact((db) => {
      const { id } = db(withdrawals).find({ idempotency_key: 'sample-2' })!
      const paid_at = paid ? '2026-05-01' : undefined
      db(withdrawals).update(id, { amount_cents, paid_at, created_at: '2026-05-01' })
    })
    const { list, summary } = await get('status=withdrawn')
    expect(summary).toMatchObject({ withdrawn_count: list.length, settled_count: 2 - list.length })
    return list.map((one: SettlementRecord) => one.order_id)
  }
  // The first order's share. The balance that she began with is paid last.
  const first = 10_920
  expect(await covered(first - 1)).toEqual([])
  expect(await covered(first)).toEqual([1])
  expect(await covered(first, false)).toEqual([])
})

test('the mall’s summary leaves out what was refunded, and its parts add up', async () => {
  const { backend } = world({ months: false })
  const ask = clientOf(backend, { username: 'cashier' })
  const { rows, summary } = (await ask('GET', '/api/v1/admin/mall/finance')).body
  const sold = rows.filter(({ status }: { status: string }) => status !== 'refunded')
  expect(sold.length).toBeLessThan(rows.length)
  expect(summary.total_amount).toBeCloseTo(
    sold.reduce((sum: number, one: { total_amount: number }) => sum + one.total_amount, 0),
  )
  expect(summary.commission_amount + summary.franchisee_amount).toBeCloseTo(summary.total_amount)
})
