import { clientOf } from '../client'
import {
  createOrderWorld,
  REVIEW,
  WAITING_FOR_CAREGIVER,
  WAITING_FOR_VISIT,
} from '../orders/order-test-world'

const SCORE = '/api/v1/caregiver/behavior-score'
const UNREVIEWED = 3

function createWorld() {
  const world = createOrderWorld()
  const caregiver = clientOf(world.backend, { role: 'caregiver', phone: '13800000101' })
  const score = async () => (await caregiver('GET', SCORE)).body
  const setScore = (score_after: number) =>
    world.backend.levers.changeRecord({
      name: 'behavior_score_logs',
      id: 1,
      changes: { score_after },
    })
  return { ...world, caregiver, score, setScore }
}

test.each([
  [5, 104],
  [4, 103],
  [2, 102],
])('a review with %i stars, sent twice, leads from 102 to %i', async (caregiverStar, after) => {
  const { ask, score } = createWorld()
  const body = { ...REVIEW, orderId: UNREVIEWED, caregiverStar }
  for (const _ of [1, 2]) expect((await ask('POST', '/api/v1/reviews', { body })).status).toBe(200)
  expect((await score()).behavior_score).toBe(after)
})

test('an order that is given back costs once, and only who had accepted it', async () => {
  const { backend, play, score } = createWorld()
  play(WAITING_FOR_CAREGIVER, 'assign', 'giveBack')
  play(WAITING_FOR_VISIT, 'giveBack', 'giveBack')
  expect((await score()).logs).toMatchObject([
    { event_type: 'order_cancel', score_delta: -5, score_before: 102, score_after: 97 },
    { event_type: 'order_excellent_review' },
  ])
  const other = clientOf(backend, { role: 'caregiver', phone: '13800000102' })
  expect((await other('GET', SCORE)).body).toMatchObject({ behavior_score: 100, logs: [] })
})

test('she reads before what giving back and undone items cost, and pays no more', async () => {
  const { backend, act, play, caregiver, score } = createWorld()
  const order = async () =>
    (await caregiver('GET', `/api/v1/caregiver/orders/${WAITING_FOR_VISIT}`)).body
  expect((await order()).give_back_score).toEqual([102, 97])

  play(WAITING_FOR_VISIT, 'arrive', 'start', 'end')
  const { estimatedIncome, undone_costs } = await order()
  const total = async () => (await caregiver('GET', '/api/v1/caregiver/hall')).body.balance
  const before = await total()
  backend.levers.playOrder({ id: WAITING_FOR_VISIT, move: 'complete', undone: true })
  await act(WAITING_FOR_VISIT, 'refund-confirm')
  backend.levers.playRefund({ id: WAITING_FOR_VISIT, approve: true })
  expect((await total()) - before).toBeCloseTo(estimatedIncome - undone_costs.at(-1), 1)
  expect((await score()).behavior_score).toBe(102)
})

test('an order that cannot be recorded at the door is given back free of charge', async () => {
  const { play, caregiver, score } = createWorld()
  const post = (step: string, body?: object) =>
    caregiver('POST', `/api/v1/caregiver/orders/${WAITING_FOR_VISIT}/${step}`, { body })
  expect((await post('recording-notice/fail')).status).toBe(409)
  play(WAITING_FOR_VISIT, 'arrive')
  for (const _ of [1, 2]) expect((await post('recording-notice/fail')).status).toBe(200)
  expect((await post('cancel', { reason: '其他：无法录音' })).status).toBe(200)
  expect((await score()).behavior_score).toBe(102)
})

test.each([
  ['14:29', 102],
  ['14:31', 97],
])(
  'at %s, half an hour before a moved visit, giving it back leaves %i points',
  async (at, after) => {
    const { backend, act, caregiver, score } = createWorld()
    const visit = { scheduledDate: '2026-05-03', scheduledTime: '15:00' }
    expect((await act(WAITING_FOR_VISIT, 'reschedule', visit)).status).toBe(200)
    backend.levers.setClock(`2026-05-03T${at}:00+08:00`)
    const path = `/api/v1/caregiver/orders/${WAITING_FOR_VISIT}`
    const { body } = await caregiver('GET', path)
    expect(body).toMatchObject({ rescheduled: true })
    expect(body.give_back_score?.[1] ?? 102).toBe(after)
    await caregiver('POST', `${path}/cancel`, { body: { reason: '时间冲突' } })
    expect((await score()).behavior_score).toBe(after)
  },
)

test('a family that refuses to be recorded gets its money back, and its caregiver loses nothing', async () => {
  const { backend, play, read, caregiver, score } = createWorld()
  const refuse = () =>
    caregiver('POST', `/api/v1/caregiver/orders/${WAITING_FOR_VISIT}/recording-notice/refuse`)
  backend.levers.setClock('2026-05-02T15:44:00+08:00')
  play(WAITING_FOR_VISIT, 'arrive')
  expect((await refuse()).body.code).toBe('TOO_EARLY')
  backend.levers.setClock('2026-05-02T15:46:00+08:00')
  for (const _ of ['sent', 'sent again']) expect((await refuse()).status).toBe(200)
  expect((await read(WAITING_FOR_VISIT)).status).toBe('refunded')
  expect((await score()).behavior_score).toBe(102)
  const alerts = backend.levers.records('qc_alerts') as { order_id?: number; type?: string }[]
  const raised = alerts.filter(({ order_id }) => order_id === WAITING_FOR_VISIT)
  expect(raised.map(({ type }) => type)).toEqual(['recording_refused'])
  backend.levers.checkBooks(undefined)
})

test('who has begun to record cannot end the order by that any more', async () => {
  const { backend, play, caregiver } = createWorld()
  backend.levers.setClock('2026-05-02T16:00:00+08:00')
  play(WAITING_FOR_VISIT, 'arrive', 'start')
  const path = `/api/v1/caregiver/orders/${WAITING_FOR_VISIT}/recording-notice/refuse`
  expect((await caregiver('POST', path)).status).toBe(409)
})

test.each([
  [120, 'S', false],
  [89, 'B', false],
  [60, 'C', false],
  [59, 'D', true],
])('%i points are level %s', async (points, current_level, isFrozen) => {
  const { score, setScore } = createWorld()
  setScore(points)
  expect(await score()).toMatchObject({
    current_level,
    dispatch_blocked: isFrozen,
    withdraw_blocked: isFrozen,
  })
})

test('level D takes no order, and is not shown what it would need to decide on one', async () => {
  const { backend, caregiver, setScore } = createWorld()
  backend.levers.setCaregiver({ phone: '13800000101', isOnline: true })
  const accept = () => caregiver('POST', `/api/v1/caregiver/orders/${WAITING_FOR_CAREGIVER}/accept`)
  setScore(59)
  expect(await accept()).toMatchObject({ status: 403, body: { code: 'DISPATCH_BLOCKED' } })
  const { available } = (await caregiver('GET', '/api/v1/caregiver/hall')).body
  expect(JSON.stringify(available)).not.toContain('elder_medical_history')
  setScore(60)
  expect((await accept()).status).toBe(200)
})

test('level D withdraws nothing', async () => {
  const { caregiver, setScore } = createWorld()
  const body = { accountId: 1, amount: 10, idempotencyKey: 'first' }
  const withdraw = () => caregiver('POST', '/api/v1/caregiver/withdraws', { body })
  setScore(59)
  expect((await withdraw()).body.code).toBe('WITHDRAW_BLOCKED')
  setScore(60)
  expect((await withdraw()).status).toBe(200)
})
