import { caregiverWith, changeRecord } from '../caregiver/record'
import { refunds } from '../payments/refunds'
import { serviceOrders } from './order-record'
import { createOrderWorld, WAITING_FOR_CAREGIVER, WAITING_FOR_VISIT } from './order-test-world'

const BATH = 13
const HER = '13800000101'

function createWorld() {
  const world = createOrderWorld()
  const { backend, ask, play, read, act } = world
  /** A paid visit, ¥68 and ¥30 more at night. */
  async function book(scheduledTime: string, scheduledDate = '2026-05-06') {
    const body = {
      itemIds: [BATH],
      elderIds: [1],
      addressId: 1,
      agreedAgreement: true,
      elderCondition: '高血压',
      scheduledDate,
      scheduledTime,
    }
    const { id } = (await ask('POST', '/api/v1/orders', { body })).body
    play(id, 'pay')
    return id as number
  }
  const move = async (id: number, scheduledTime: string, scheduledDate = '2026-05-07') =>
    (await act(id, 'reschedule', { scheduledDate, scheduledTime })).body
  const outcome = async (id: number) => {
    const { total_amount, scheduled_time } = await read(id)
    const back = backend.transact((db) => db(refunds).list({ order_id: id }))
    backend.levers.checkBooks(undefined)
    return [scheduled_time, total_amount, ...back.map(({ amount, type }) => `${type} ${amount}`)]
  }
  return { ...world, book, move, outcome }
}

test.each([
  ['19:00', '10:00', ['10:00', 68, 'difference 30']],
  ['19:00', '20:00', ['20:00', 98]],
  ['10:00', '11:00', ['11:00', 68]],
  ['10:00', '19:00', ['10:00', 68]],
])('a visit of %s that is to be at %s costs what that hour costs', async (from, to, expected) => {
  const { book, move, outcome } = createWorld()
  const id = await book(from)
  const { code, error } = await move(id, to)
  expect(await outcome(id)).toEqual(expected)
  if (from < to && to === '19:00')
    expect([code, error]).toEqual(['DEARER', expect.stringMatching('¥30')])
  else expect(code).toBeUndefined()
})

test('help at once is paid for the hour at which it comes', async () => {
  const { wait, book, outcome } = createWorld()
  wait(12 * 3600 + 35 * 60)
  expect(await outcome(await book('10:00', '2026-05-01'))).toEqual(['10:00', 98])
})

test.each([
  ['is banned then', { ban: { until: Date.parse('2026-06-01'), reason: '投诉' } }],
  ['has another visit then', {}],
])('an order goes back to the others when its caregiver %s', async (_, record) => {
  const { backend, play, move, read } = createWorld()
  const id = WAITING_FOR_CAREGIVER
  play(id, 'accept')
  const other = backend.transact((db) => {
    const { id: accountId } = caregiverWith(db, HER)
    if ('ban' in record) changeRecord(db, accountId, record)
    return db(serviceOrders).get(WAITING_FOR_VISIT)!
  })
  expect(other.caregiver_id).toBeDefined()
  await move(id, other.scheduled_time!, other.scheduled_date)
  expect(await read(id)).toMatchObject({
    status: 'pending_dispatch',
    scheduled_date: other.scheduled_date,
    was_rejected: true,
  })
  expect((await read(id)).caregiver).toBeUndefined()
})
