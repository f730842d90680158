import { clientOf } from '../client'
import { videoCourses } from '../content/course-record'
import { serviceOrders } from '../orders/order-record'
import {
  createOrderWorld,
  UNPAID,
  WAITING_FOR_CAREGIVER,
  WAITING_FOR_VISIT,
} from '../orders/order-test-world'
import { refunds } from '../payments/refunds'

type World = ReturnType<typeof createWorld>

const CALENDAR = { firstDate: '2026-05-02', firstTime: '09:00', elderCondition: '高血压' }

function createWorld() {
  const world = createOrderWorld()
  const { backend, ask } = world
  const as = (username: string) => (method: string, path: string, body?: object) =>
    clientOf(backend, { username })(method, `/api/v1/admin/${path}`, { body })
  const statusOf = (id: number) => backend.transact((db) => db(serviceOrders).get(id)!.status)
  const refundsOf = (order_id: number) => backend.transact((db) => db(refunds).list({ order_id }))
  /** Quality control takes a complaint through to its outcome. */
  async function complain(id: number, resultType: string) {
    const said = { type: 'service_quality', content: '服务与约定的内容不符，希望处理' }
    await world.act(id, 'complaint', said)
    const { rows } = (await as('hq')('GET', 'qc/complaints')).body
    const path = `qc/complaints/${rows[0].id}`
    await as('hq')('POST', `${path}/accept`, { acceptedRemark: '在查' })
    return as('hq')('POST', `${path}/resolve`, { resultType, resolvedRemark: '情况属实' })
  }
  const decide = (id: number, approve: boolean) =>
    as('hq-finance')('POST', `finance/refunds/${refundsOf(id).at(-1)!.id}/review`, { approve })
  const place = async (kind: string, body: object) =>
    (await ask('POST', `/api/v1/orders/${kind}`, { body })).body.id as number
  return { ...world, as, statusOf, refundsOf, complain, decide, place }
}

function serve({ play }: World, id: number) {
  play(id, 'accept', 'arrive', 'start', 'end', 'complete')
  return id
}

async function monthlyPackage({ ask, play, place }: World) {
  const { list } = (await ask('GET', '/api/v1/catalog/packages?cityId=1')).body
  const packageId = list.find(({ name }: { name: string }) => name === '每周安心照护套餐').id
  const wish = { packageId, elderId: 1, addressId: 1, agreedAgreement: true, mode: 'monthly' }
  const id = await place('package', { ...wish, ...CALENDAR })
  play(id, 'pay')
  return id
}

async function boughtCourse({ backend, ask, play }: World) {
  const { id } = backend.transact(
    (db) => db(videoCourses).find({}, (one) => one.price_mode === 'once')!,
  )
  await ask('POST', `/api/v1/family/pay/video/${id}`, { body: { channel: 'wechat' } })
  const order = backend.transact((db) => db(serviceOrders).last()!)
  play(order.id, 'pay')
  return order.id
}

test.each<[string, (world: World) => Promise<number>, string, string]>([
  ['a visit', async (world) => serve(world, WAITING_FOR_CAREGIVER), 'completed', 'completed'],
  [
    'a visit of a package',
    async (world) => serve(world, await monthlyPackage(world)),
    'completed',
    'completed',
  ],
  ['a course', boughtCourse, 'paid', 'refunded'],
  [
    'a visit that goes on',
    async ({ play }) => {
      play(WAITING_FOR_CAREGIVER, 'accept', 'arrive', 'start')
      return WAITING_FOR_CAREGIVER
    },
    'refunding',
    'refunded',
  ],
])('a complaint is passed on to finance, which pays once: %s', async (_, begin, asked, paid) => {
  const world = createWorld()
  const { backend, complain, decide, refundsOf, statusOf } = world
  const id = await begin(world)
  const due = backend.transact((db) => db(serviceOrders).get(id)!.prepaid_amount)
  expect((await complain(id, 'transfer_refund')).status).toBe(200)
  expect([statusOf(id), refundsOf(id)]).toMatchObject([
    asked,
    [{ amount: due, status: 'confirmed' }],
  ])
  backend.levers.checkBooks(undefined)
  expect((await decide(id, true)).status).toBe(200)
  expect(statusOf(id)).toBe(paid)
  backend.levers.checkBooks(undefined)
  expect((await complain(id, 'transfer_refund')).body.code).toBe('NOTHING_TO_REFUND')
})

test.each([
  ['not begun', WAITING_FOR_VISIT, 'NOT_BEGUN'],
  ['not paid', UNPAID, 'NOTHING_TO_REFUND'],
])('a complaint stays open where there is nothing for finance: %s', async (_, id, code) => {
  const { as, complain, refundsOf } = createWorld()
  expect((await complain(id, 'transfer_refund')).body.code).toBe(code)
  expect(refundsOf(id)).toEqual([])
  expect((await as('hq')('GET', 'qc/complaints')).body.rows[0].status).toBe('accepted')
})

test('a refund that a complaint did not get leaves the undone items to be claimed', async () => {
  const { backend, play, act, read, complain, decide } = createWorld()
  const id = WAITING_FOR_CAREGIVER
  play(id, 'accept', 'arrive', 'start', 'end')
  backend.levers.playOrder({ id, move: 'complete', undone: true })
  await complain(id, 'transfer_refund')
  expect((await read(id)).refund.status).toBe('pending')
  await decide(id, false)
  expect((await read(id)).refund).toBeUndefined()
  await act(id, 'refund-confirm')
  expect((await read(id)).refund.status).toBe('pending')
})

test('the family of a course that is off sale asks for its money itself, once', async () => {
  const world = createWorld()
  const { backend, act, decide, refundsOf, statusOf } = world
  const id = await boughtCourse(world)
  const ask = async () => (await act(id, 'refund-request', { reason: '无法观看' })).status
  expect(await ask()).toBe(409)
  backend.transact((db) => {
    const [course] = db(serviceOrders).get(id)!.items_snapshot
    db(videoCourses).update(course!.id, { status: 'offline' })
  })
  expect([await ask(), await ask(), refundsOf(id).length]).toEqual([200, 200, 1])
  await decide(id, true)
  expect(statusOf(id)).toBe('refunded')
  backend.levers.checkBooks(undefined)
})
