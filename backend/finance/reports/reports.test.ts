import { Workbook } from 'exceljs'
import { createBackend } from '../../backend'
import { cellsIn, clientOf } from '../../client'
import { cents } from '../../core/money'
import { ownerIn } from '../../core/orgs'
import { medicalSettlements } from '../../hospital/figures'
import { mallOrders } from '../../mall/order-record'
import { serviceOrders } from '../../orders/order-record'
import { taxCertificates } from '../../payments/invoicing/register-records'
import { followVerdict } from '../../payments/invoicing/withheld-pay'

const API = '/api/v1/admin/finance'
const APRIL = 'start=2026-04-01&end=2026-04-30'

function world() {
  const backend = createBackend({ now: () => Date.parse('2026-05-01T09:30:00+08:00') })
  backend.levers.addTwoMonths(undefined)
  const ask = (path: string, username = 'hq-finance') =>
    clientOf(backend, { username })('GET', `${API}/${path}`)
  const get = async (path: string, username?: string) => (await ask(path, username)).body
  const file = (path: string, username = 'hq-finance') => {
    const headers = { authorization: `Bearer ${backend.levers.signIn({ username }).token}` }
    return backend.fetch(new Request(`http://localhost${API}/${path}`, { headers }))
  }
  const sheet = async (path: string, username?: string) => cellsIn(await file(path, username))
  /** In cents, from a file's last row. */
  const totalIn = async (path: string, title: string) => {
    const rows = await sheet(path)
    return cents(Number(rows.at(-1)![rows[0]!.indexOf(title)]))
  }
  return { backend, ask, get, file, sheet, totalIn }
}

const added = (rows: Record<string, number>[], ...fields: string[]) =>
  rows.reduce((sum, row) => fields.reduce((to, field) => to + cents(row[field] ?? 0), sum), 0)

test('every screen and file tells one total, and the cities make the country', async () => {
  const { get, sheet, totalIn } = world()
  const totals: number[] = []
  for (const scope of ['', 'cityId=1', 'region_id=2']) {
    const { biz } = await get(`biz-stats?${scope}`)
    const summary = await get(`summary?${scope}`)
    const told = [
      (await get(`clearings?${scope}`)).summary.settled_total_cents,
      added(await get(`settlements?${scope}`), 'total_amount'),
      added(biz.slice(0, 3), 'totalAmount'),
      added(await get(`orders?${scope}`), 'settle_hq', 'settle_franchisee', 'settle_caregiver'),
      cents((await get(`statements?page=2&${scope}`)).summary.total_amount),
      cents(summary.settled_total),
      // A city's ledger has its goods too.
      cents((await get(`franchise-ledger/summary?${scope}`)).total - biz[3].totalAmount),
      cents(summary.platform_income + summary.caregiver_income),
      await totalIn(`statements/export?${scope}`, '订单总额（元）'),
      cents(Number((await sheet(`summary/export?${scope}`))[2]![1])),
    ]
    expect(told).toEqual(told.map(() => told[0]))
    expect(await totalIn(`orders/export?${scope}`, '护理员（元）')).toBe(
      cents(summary.caregiver_income),
    )
    totals.push(told[0])
  }
  expect(Math.min(...totals)).toBeGreaterThan(0)
  expect(totals[1]! + totals[2]!).toBe(totals[0])
})

test('amounts have two decimals in a file, and counts none', async () => {
  const { file } = world()
  const formatsIn = async (path: string) => {
    const book = new Workbook()
    await book.xlsx.load(await (await file(path)).arrayBuffer())
    const formats: Record<string, string> = {}
    book.worksheets[0]!.eachRow((row) => {
      const [label, cell] = [row.getCell(1), row.getCell(2)]
      if (typeof cell.value === 'number') formats[label.text] = cell.numFmt
    })
    return formats
  }
  const summary = await formatsIn('summary/export')
  expect([summary['已结算总额（元）'], summary['GMV（成交额，元）']]).toEqual(['0.00', '0.00'])
  expect(summary['订单总量（单）']).not.toBe('0.00')
})

test('a month’s files agree with the screens of that range, and are noted', async () => {
  const { get, totalIn } = world()
  const { total_amount, caregiver_amount } = (await get(`statements?${APRIL}&cityId=2`)).summary
  expect((await get('franchise-ledger/2?period=2026-04')).metrics).toMatchObject({
    revenue: total_amount,
    caregiver_amount,
  })
  const month = 'month=2026-04&cityId=2'
  expect(await totalIn(`franchisee-statements?${month}`, '结算总额（元）')).toBe(
    cents(total_amount),
  )
  expect(await totalIn(`city-commission-summary?${month}`, '结算总额（元）')).toBe(
    cents(total_amount),
  )
  const period = 'period=2026-04&cityId=2'
  expect(await totalIn(`revenue-report?${period}`, '护理员（元）')).toBe(cents(caregiver_amount))
  const pay = `employee-payouts?${period}`
  expect((await totalIn(pay, '应发（元）')) - (await totalIn(pay, '扣款（元）'))).toBe(
    cents(caregiver_amount),
  )
  expect(await totalIn('reconciliation/export?month=2026-04', '金额（元）')).toBe(40_000)
  // Also while a city is chosen.
  expect((await get('exports?cityId=2'))[0]).toMatchObject({
    action: 'export_reconciliation',
    detail: { count: 1, totalAmount: 400, masked: true },
  })
  expect(await get('exports', 'chongqing-finance')).toEqual([])
})

test('a month in which goods only went back has its files', async () => {
  const { backend, totalIn } = world()
  backend.transact((db) => {
    const { id: _, ...sold } = db(mallOrders).find({ status: 'completed' })!
    db(mallOrders).insert({
      ...sold,
      ...ownerIn(db, 2),
      total_amount: 50,
      commission_amount: 10,
      franchisee_amount: 40,
      status: 'refunded',
      paid_at: '2025-10-30T10:00:00+08:00',
      refunded_at: '2025-11-03T10:00:00+08:00',
    })
  })
  const month = 'month=2025-11'
  expect([
    await totalIn(`franchisee-statements?${month}`, '加盟商（元）'),
    await totalIn(`city-commission-summary?${month}`, '总部抽佣合计（元）'),
    await totalIn('revenue-report?period=2025-11', '营收总额（元）'),
  ]).toEqual([-40_00, -10_00, -50_00])
})

test('a hospital’s work is owed to it, and waits for no split', async () => {
  const { backend, get } = world()
  backend.levers.addMedicalOrders(undefined)
  backend.levers.checkBooks(undefined)
  const owed = { provider_org_id: 1, city_id: 2, settlement_cycle: '2026-03', order_count: 1 }
  backend.transact((db) => {
    db(medicalSettlements).insert({
      ...owed,
      payable_cents: 12_345,
      commission_cents: 0,
      status: 'pending',
    })
  })
  const payables = await clientOf(backend, { username: 'chongqing-finance' })(
    'GET',
    '/api/v1/branch/medical-care/finance',
  )
  expect(payables.body).toEqual({ payable: 123.45, settled: 0, pending: 123.45 })
  expect((await get('summary')).pending_settle).toBe(0)
})

test.each([
  ['franchisee-statements?month=2020-01', 404],
  ['employee-payouts?period=2020-01', 404],
  ['city-commission-summary?month=2020-01', 404],
  ['revenue-report?period=2026-13', 400],
  ['employee-settlements/export?startAt=昨天', 400],
])('%s is refused, and not noted', async (path, status) => {
  const { file, get } = world()
  expect((await file(path)).status).toBe(status)
  expect(await get('exports')).toEqual([])
})

test('a city gets nothing of another, whatever it names', async () => {
  const { ask, get, file, sheet } = world()
  const other = 'chongqing-finance'
  const { caregiver_id, name } = (await get('employee-settlements?cityId=1')).list[0]
  const foreign = (await get('orders?cityId=1')).map((one: { order_no: string }) => one.order_no)
  for (const path of [
    'orders/export?',
    'statements/export?',
    'employee-settlements/export?',
    'city-commission-summary?month=2026-04&',
    'employee-payouts?period=2026-04&',
    'reconciliation/export?month=2026-04&',
    'summary/export?',
    'refunds/export?',
    'records/export?',
    'reconcile/export?',
    'clearings/export?',
  ]) {
    const cells = (await sheet(path, other)).flat()
    expect(cells.filter((cell) => [name, '成都', ...foreign].includes(cell))).toEqual([])
    const named = await file(`${path}cityId=1`, other)
    if (!named.ok) continue
    expect((await cellsIn(named)).flat().filter((cell) => Number(cell) > 0)).toEqual([])
  }
  expect((await file('franchise-ledger/1/statements/export', other)).status).toBe(404)
  expect((await ask(`employee-settlements/${caregiver_id}`, other)).status).toBe(404)
  for (const path of ['employee-settlements/export?', 'employee-payouts?period=2026-04&']) {
    expect((await file(`${path}caregiverId=${caregiver_id}`, other)).status).toBe(404)
  }
})

test('surcharges are her share of them, and only verified certificates lower the net', async () => {
  const { backend, get } = world()
  const range = 'startAt=2026-04-01&endAt=2026-04-30'
  const { list } = await get(`employee-settlements?cityId=2&${range}`)
  const { caregiver_id, gross_cents, deduct_cents } = list.find(
    (one: { deduct_cents: number }) => one.deduct_cents > 0,
  )
  const detail = () => get(`employee-settlements/${caregiver_id}?${range}`)
  const before = await detail()
  const line = before.orders.find((one: { base_cents: number }) => one.base_cents > 0)
  backend.transact((db) => {
    const addons_snapshot = [{ code: 'night', name: '夜间服务加价', amount: 30 }]
    db(serviceOrders).update(line.order_id, { addons_snapshot })
    for (const [status, period] of [
      ['verified', '2026-04'],
      ['pending', '2026-04'],
      ['verified', '2026-03'],
    ] as const) {
      const certificate = db(taxCertificates).insert({
        caregiver_id,
        verify_status: status,
        period,
        ...ownerIn(db, 2),
        amount_cents: 1234,
        certificate_type: 'income_tax',
        certificate_no: period + status,
        remark: '',
        created_at: '2026-05-01',
      })
      followVerdict({ db, now: Date.now() }, undefined, certificate, '钱敏')
    }
  })
  const { summary, caregiver } = await detail()
  expect(caregiver.personal_tax_cents - before.caregiver.personal_tax_cents).toBe(1234)
  expect(summary).toMatchObject({
    gross_cents,
    deduct_total_cents: deduct_cents,
    surcharge_total_cents: before.summary.surcharge_total_cents + 1950,
    net_cents: before.summary.net_cents - 1234,
  })
  backend.levers.checkBooks(undefined)
})
