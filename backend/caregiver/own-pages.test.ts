import { createBackend } from '../backend'
import { clientOf } from '../client'
import type { Db } from '../core/store'
import type { OrderRecord } from '../orders/order-record'
import { isScheduled } from './schedule'

const PATH = '/api/v1/caregiver'

const EARLIER = '2026-05-01T09:00:00+08:00'

test.each([
  ['2026-05-03', '21:59', EARLIER, false],
  ['2026-05-03', '22:00', EARLIER, true],
  ['2026-05-04', '05:59', EARLIER, true],
  ['2026-05-04', '06:00', EARLIER, false],
  ['2026-05-03', '05:00', EARLIER, false],
  // At once, with the hour that stood there.
  ['2026-05-03', '08:00', '2026-05-03T22:30:00+08:00', true],
])("Sunday's night reaches into Monday: %s %s, booked %s", (date, time, created_at, isCovered) => {
  const slots = [{ weekday: 0, start_time: '22:00', end_time: '06:00' }]
  const db = (() => ({ get: () => ({ slots }) })) as unknown as Db
  const order = { scheduled_date: date, scheduled_time: time, created_at }
  expect(isScheduled(db, 1, order as OrderRecord)).toBe(isCovered)
})

const NIGHT = ['22:00', '06:00']
const MORNING = ['08:00', '12:00']
const AFTERNOON = ['14:00', '18:00']
const EVENING = ['18:00', '22:00']

test.each([
  ['12:00', [MORNING, AFTERNOON], true],
  ['13:59', [MORNING, AFTERNOON], true],
  ['13:00', [MORNING], false],
  ['12:00', [AFTERNOON, EVENING], false],
  ['12:00', [MORNING, EVENING], false],
  ['16:00', [MORNING, EVENING], false],
  ['07:00', [NIGHT, MORNING], true],
  ['07:00', [NIGHT, AFTERNOON], false],
])('between two bands that she has ticked she is there: %s of %j', (time, bands, isCovered) => {
  const slots = [0, 1, 2, 3, 4, 5, 6].flatMap((weekday) =>
    bands.map(([start_time, end_time]) => ({ weekday, start_time, end_time })),
  )
  const db = (() => ({ get: () => ({ slots }) })) as unknown as Db
  const order = { scheduled_date: '2026-05-04', scheduled_time: time, created_at: EARLIER }
  expect(isScheduled(db, 1, order as OrderRecord)).toBe(isCovered)
})

test("a channel's ticket binds one account, which is its owner's alone", async () => {
  const backend = createBackend({ levers: true })
  const her = clientOf(backend, { role: 'caregiver', phone: '13800000104' })
  const other = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const { url } = (await her('GET', `${PATH}/payout-auth/wechat/authorize-url`)).body
  const [page, ticket] = url.split('?ticket=')
  expect(await (await backend.fetch(new Request(`http://localhost${url}`))).text()).toContain(
    '微信账号收款',
  )
  const agree = () => other('POST', page, { body: { ticket, userId: '2088000000005216' } })
  expect((await agree()).status).toBe(200)
  expect((await agree()).status).toBe(400)

  const accounts = (await her('GET', `${PATH}/payout-accounts`)).body
  expect(accounts).toMatchObject([{ type: 'wechat', account_no: '****5216', is_default: true }])
  const account = `${PATH}/payout-accounts/${accounts[0].id}`
  expect((await other('PUT', `${account}/default`)).status).toBe(404)
  expect((await other('DELETE', account)).status).toBe(404)
  expect((await her('DELETE', account)).status).toBe(200)
})
