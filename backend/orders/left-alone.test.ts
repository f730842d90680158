/**
 * Leaves each kind of order alone in each of its states. Somebody has to hear of it while it can still
 * be mended, and to have a step that works then; or it ends by itself, and its family reads that.
 */
import { isOver as isSaleOver, statusesThat as salesThat } from '@/core/status/mall-status'
import { isOver, statusesThat } from '@/core/status/order-status'
import { activitySessions } from '../catalog/activities'
import { catalogItems } from '../catalog/items'
import { clientOf } from '../client'
import { videoCourses } from '../content/course-record'
import { DAY, HOUR, MINUTE } from '../core/clock'
import type { Login } from '../core/levers'
import { createOrderWorld, RECEIVER } from './order-test-world'

const WANG = '13800000101'

type Reader = 'family' | 'caregiver' | 'desk' | 'hospital'
type Fields = Record<string, string | number | undefined>

/** It is 09:30 on 1 May. */
function createWorld() {
  const world = createOrderWorld()
  const { backend, ask } = world
  const as = (login: Login) => (method: string, path: string, body?: object) =>
    clientOf(backend, login)(method, `/api/v1/${path}`, { body })
  const hq = as({ username: 'hq' })
  const records = (name: string) => backend.levers.records(name) as unknown as Fields[]
  const newest = (name: string) => Number(records(name).at(-1)!.id)
  return {
    ...world,
    hq,
    as,
    records,
    newest,
    itemNamed: (name: string) => backend.transact((db) => db(catalogItems).find({ name })!.id),
    /** The family places an order or takes a step. */
    async family(path: string, body: object) {
      const answer = await ask('POST', `/api/v1/${path}`, { body })
      if (answer.status >= 300) throw new Error(`${path}: ${JSON.stringify(answer.body)}`)
      return answer
    },
    /** The desk sends somebody who does not have the order yet. */
    async dispatch(id = newest('service_orders')) {
      const { caregiver_id } = records('service_orders').find((one) => one.id === id)!
      const { body } = await hq('GET', `admin/orders/${id}/candidates`)
      const other = body.find((one: Fields) => one.id !== caregiver_id)
      const sent = { caregiverId: other?.id, replacedId: caregiver_id, confirmOverride: true }
      return hq('POST', `admin/orders/${id}/dispatch`, sent)
    },
  }
}

type World = ReturnType<typeof createWorld>

/** Who has heard of the newest order of a collection since a notice, or finds it in a list of work. */
async function readersOf({ records, hq }: World, name: string, since: number) {
  const { id, order_no, accountId: family } = records(name).at(-1)!
  const field = name === 'mall_orders' ? 'mall_order_id' : 'order_id'
  // The first: what is due by the clock happens before a request.
  const { items } = (await hq('GET', 'admin/inbox')).body
  const { list } = (await hq('GET', 'admin/orders?status=exception')).body
  const told = records('notices').filter((one) => one[field] === id && Number(one.id) > since)
  const work = records('medical_orders').find((one) => one.order_id === id)
  const heard: Record<Reader, boolean> = {
    family: told.some(({ accountId }) => accountId === family),
    caregiver: told.some(({ accountId }) => accountId !== family),
    desk: JSON.stringify([items, list]).includes(`${order_no}`),
    hospital: records('medical_alerts').some((one) => work && one.medical_order_id === work.id),
  }
  return Object.entries(heard).flatMap(([reader, hasHeard]) => (hasHeard ? [reader] : []))
}

interface State {
  status: string
  /** What brings the order there from its placing. */
  enter?: (world: World) => unknown
  /** Until when it is left alone, in ms. */
  until: number
  reader?: Reader
  /** The step that somebody can take then. */
  act?: (world: World) => Promise<{ status: number; body?: unknown }>
  /** Its status when nobody takes any. */
  ends?: string
}

type Step = Parameters<World['play']>[1]
const play =
  (...moves: Step[]) =>
  ({ play, newest }: World) =>
    play(newest('service_orders'), ...moves)
const playAt =
  (time: number, ...moves: Step[]) =>
  async (world: World) => {
    play('pay', 'accept')(world)
    world.backend.levers.setClock(time)
    play(...moves)(world)
  }
const step =
  (name: string, body = {}) =>
  ({ family, newest }: World) =>
    family(`orders/${newest('service_orders')}/${name}`, body)
const desk =
  (name: string, path: (id: number) => string, body: object) =>
  ({ hq, newest }: World) =>
    hq('POST', `admin/${path(newest(name))}`, body)
const judgeRefund = desk('refunds', (id) => `finance/refunds/${id}/review`, { approve: true })
const judgeCancel = desk('cancel_requests', (id) => `order-cancel-requests/${id}/review`, {
  approve: true,
})
const hers =
  (name: string, body = {}) =>
  ({ as, newest }: World) =>
    as({ role: 'caregiver', phone: WANG })(
      'POST',
      `caregiver/orders/${newest('service_orders')}/${name}`,
      body,
    )
const REMARK = { reason: 'elder_ill', remark: '老人住院了，这周先不做' }

/** A visit that may begin from `first` to `last`. */
const visitStates = (first: number, last: number): Record<string, State> => ({
  'is not paid': {
    status: 'pending_payment',
    until: last + HOUR,
    reader: 'family',
    ends: 'cancelled',
  },
  'is accepted by nobody': {
    status: 'pending_dispatch',
    enter: play('pay'),
    until: first - MINUTE,
    reader: 'desk',
    act: ({ dispatch }) => dispatch(),
  },
  'is still accepted by nobody at its hour': {
    status: 'pending_dispatch',
    enter: play('pay'),
    until: last + 31 * MINUTE,
    reader: 'family',
    act: ({ dispatch }) => dispatch(),
  },
  'was sent to somebody who is silent': {
    status: 'pending_dispatch',
    async enter(world) {
      play('pay')(world)
      expect((await world.dispatch()).status).toBe(200)
    },
    until: Date.parse('2026-05-01T09:36:00+08:00'),
    reader: 'desk',
    act: ({ dispatch }) => dispatch(),
  },
  'is to be cancelled': {
    status: 'pending_dispatch',
    async enter(world) {
      play('pay')(world)
      await step('cancel-request', REMARK)(world)
    },
    until: Date.parse('2026-05-01T09:31:00+08:00'),
    reader: 'desk',
    act: judgeCancel,
  },
  'is accepted, and nobody comes': {
    status: 'pending_visit',
    enter: play('pay', 'accept'),
    until: last + 46 * MINUTE,
    reader: 'desk',
    async act(world) {
      await desk('service_orders', (id) => `orders/${id}/reassign`, {})(world)
      return world.dispatch()
    },
  },
  'is not begun by who has come': {
    status: 'pending_service',
    enter: playAt(last, 'arrive'),
    until: last + 46 * MINUTE,
    reader: 'desk',
    act: hers('nobody-home'),
  },
  'is not ended': {
    status: 'in_service',
    enter: playAt(last, 'arrive', 'start'),
    until: last + 12 * HOUR,
    reader: 'caregiver',
    ends: 'completed',
  },
  'is not reported': {
    status: 'in_service',
    enter: playAt(last, 'arrive', 'start', 'end'),
    until: last + 12 * HOUR,
    reader: 'desk',
    ends: 'completed',
  },
  'is to be paid back': {
    status: 'refunding',
    async enter(world) {
      await playAt(last, 'arrive', 'start')(world)
      await step('refund-request', { reason: '老人不舒服' })(world)
    },
    until: last + MINUTE,
    reader: 'desk',
    act: judgeRefund,
  },
})

const at = (time: string) => Date.parse(`2026-05-${time}:00+08:00`)

const care = (scheduledDate: string, scheduledTime: string, orderMode: string) => (world: World) =>
  world.family('orders', {
    itemIds: [world.itemNamed('足部护理')],
    elderIds: [1],
    addressId: 1,
    scheduledDate,
    scheduledTime,
    orderMode,
    caregiverCount: 1,
    agreedAgreement: true,
    elderCondition: '高血压',
  })

async function bookPackage(world: World) {
  const { list } = (await world.ask('GET', '/api/v1/catalog/packages?cityId=1')).body
  const { id: packageId } = list.find(({ name }: Fields) => name === '每周安心照护套餐')
  await world.family('orders/package', {
    packageId,
    elderId: 1,
    addressId: 1,
    agreedAgreement: true,
    mode: 'monthly',
    firstDate: '2026-05-02',
    firstTime: '09:00',
    elderCondition: '高血压',
  })
}

const bookHousekeeping = (world: World) =>
  world.family('orders/housekeeping', {
    itemId: world.itemNamed('日常保洁（2小时）'),
    addressId: 1,
    scheduledDate: '2026-05-02',
    scheduledTime: '09:00-12:00',
    agreedAgreement: true,
  })

type Kind = [name: string, place: (world: World) => unknown, states: Record<string, State>]

const VISITS: Kind[] = [
  [
    'care at once',
    care('2026-05-01', '09:00', 'auto'),
    visitStates(at('01T10:02'), at('01T10:00')),
  ],
  ['care', care('2026-05-02', '15:00', 'appointment'), visitStates(at('02T15:00'), at('02T15:00'))],
  ['a package', bookPackage, visitStates(at('02T09:00'), at('02T09:00'))],
  ['housekeeping', bookHousekeeping, visitStates(at('02T09:00'), at('02T12:00'))],
]

async function signUp({ backend, family }: World) {
  const session = backend.transact((db) => {
    const { id: itemId } = db(catalogItems).find({ name: '社区书法歌唱活动' })!
    const { id } = db(activitySessions).list({ itemId, cityId: 1 })[1]!
    return db(activitySessions).update(id, { session_date: '2026-05-02', session_time: '09:00' })
  })
  const wish = { itemId: session.itemId, sessionId: session.id, elderId: 1, participantCount: 1 }
  await family('orders/activity', { ...wish, agreedAgreement: true })
}

const ACTIVITY: Record<string, State> = {
  'is not paid': {
    status: 'pending_payment',
    until: at('02T09:01'),
    reader: 'family',
    ends: 'cancelled',
  },
  'has nobody who looks after its guests': {
    status: 'booked',
    enter: play('pay'),
    until: at('02T08:59'),
    reader: 'desk',
    act: ({ dispatch }) => dispatch(),
  },
  begins: {
    status: 'booked',
    enter: play('pay'),
    until: at('02T09:01'),
    reader: 'family',
    ends: 'completed',
  },
}

const toHospital =
  (status: string) =>
  ({ backend }: World) =>
    backend.levers.addMedicalOrder({ status } as Parameters<
      typeof backend.levers.addMedicalOrder
    >[0])
const work =
  (...moves: string[]) =>
  async ({ as, newest }: World) => {
    let answer = { status: 0 }
    for (const status of moves) {
      const path = `hospital/medical/orders/${newest('medical_orders')}/status`
      const body = { status, reject_reason: '当天没有护士' }
      answer = await as({ username: 'hospital-nurse' })('PATCH', path, body)
    }
    return answer
  }
const workAt =
  (time: number, ...moves: string[]) =>
  async (world: World) => {
    await work('dispatched')(world)
    world.backend.levers.setClock(time)
    expect((await work(...moves)(world)).status).toBe(200)
  }

/** The sample is booked for 10:00 on the next day. */
const HOSPITAL: Record<string, State> = {
  'has no nurse': {
    status: 'pending_dispatch',
    until: at('02T10:16'),
    reader: 'hospital',
    act: work('dispatched'),
  },
  'is visited by nobody': {
    status: 'pending_visit',
    enter: work('dispatched'),
    until: at('02T10:46'),
    reader: 'hospital',
    act: work('cancelled'),
  },
  'is not begun': {
    status: 'pending_service',
    enter: workAt(at('02T10:00'), 'checked_in'),
    until: at('02T10:46'),
    reader: 'hospital',
    act: work('cancelled'),
  },
  'is not ended': {
    status: 'in_service',
    enter: workAt(at('02T10:00'), 'checked_in', 'in_service'),
    until: at('02T22:00'),
    reader: 'hospital',
    act: work('completed'),
  },
}

function bookCourse({ backend, family }: World) {
  const isSold = ({ price_mode }: { price_mode: string }) => price_mode === 'once'
  const { id } = backend.transact((db) => db(videoCourses).find({}, isSold)!)
  return family(`family/pay/video/${id}`, { channel: 'wechat' })
}
const bookMembership = ({ family }: World) =>
  family('family/pay/subscription', { plan: 'month', channel: 'wechat' })

/** Nobody waits for it but its family, who can pay or leave it. */
const PURCHASE: Record<string, State> = {
  'is not paid': { status: 'pending_payment', until: at('08T09:30'), act: step('cancel') },
}

async function buyGoods({ family, newest }: World) {
  await family('mall/addresses', RECEIVER)
  const items = [{ productId: 5, quantity: 1, skuId: null }]
  await family('mall/orders', { addressId: newest('mall_addresses'), items })
}

async function payGoods({ family, newest, backend }: World) {
  const { body } = await family(`mall/orders/${newest('mall_orders')}/pay`, { channel: 'alipay' })
  const ticket = new URL(body.payUrl).searchParams.get('ticket')
  await clientOf(backend)('POST', '/api/v1/pay/cashier', { body: { ticket, outcome: 'paid' } })
}
const ship = desk('mall_orders', (id) => `mall/orders/${id}/ship`, { trackingNo: 'SF1001' })
const ofGoods =
  (name: string) =>
  ({ family, newest }: World) =>
    family(`mall/orders/${newest('mall_orders')}/${name}`, {})

const GOODS: Record<string, State> = {
  'are not paid': {
    status: 'pending_payment',
    until: at('01T10:01'),
    reader: 'family',
    ends: 'cancelled',
  },
  'are not sent': {
    status: 'pending_shipment',
    enter: payGoods,
    until: at('01T09:31'),
    reader: 'desk',
    act: ship,
  },
  'are on their way': {
    status: 'shipped',
    async enter(world) {
      await payGoods(world)
      await ship(world)
    },
    until: at('15T09:30'),
    act: ofGoods('confirm'),
  },
  'are to be paid back': {
    status: 'refunding',
    async enter(world) {
      await payGoods(world)
      await ofGoods('refund')(world)
    },
    until: at('01T09:31'),
    reader: 'desk',
    act: desk('refunds', (id) => `mall/refunds/${id}/review`, { approve: true }),
  },
}

const KINDS: Kind[] = [
  ...VISITS,
  ['an activity', signUp, ACTIVITY],
  ['a hospital’s visit', toHospital('pending_dispatch'), HOSPITAL],
  [
    'a hospital’s care',
    toHospital('pending_assessment'),
    {
      'is not assessed': {
        status: 'pending_dispatch',
        until: at('02T10:16'),
        reader: 'hospital',
        act: work('cancelled'),
      },
    },
  ],
  ['a course', bookCourse, PURCHASE],
  ['a membership', bookMembership, PURCHASE],
  ['goods', buyGoods, GOODS],
]

const CASES = KINDS.flatMap(([kind, place, states]) =>
  Object.entries(states).map(([name, state]) => ({ name: `${kind} that ${name}`, place, state })),
)

async function leaveAlone({ place, state }: (typeof CASES)[number]) {
  const world = createWorld()
  const { backend, records } = world
  await place(world)
  await state.enter?.(world)
  const name = place === buyGoods ? 'mall_orders' : 'service_orders'
  const id = world.newest(name)
  const statusNow = () => records(name).find((one) => one.id === id)!.status
  expect(statusNow()).toBe(state.status)

  const since = world.newest('notices')
  backend.levers.setClock(state.until)
  const readers = await readersOf(world, name, since)
  if (state.reader) expect(readers).toContain(state.reader)
  if (state.act) {
    const { status, body } = await state.act(world)
    expect({ status, body }).toEqual({ status: 200, body })
  }
  if (state.ends) {
    backend.levers.setClock(state.until + 4 * DAY)
    await world.hq('GET', 'admin/inbox')
    expect(statusNow()).toBe(state.ends)
  }
  backend.levers.checkBooks(undefined)
}

test.each(CASES)('$name', leaveAlone)

test('no state is left out', () => {
  const tried = (states: Record<string, State>) => Object.values(states).map(({ status }) => status)
  const open = statusesThat((order) => !isOver(order))
  expect([...new Set([...tried(VISITS[0]![2]), ...tried(ACTIVITY)])].sort()).toEqual(open.sort())
  expect(tried(GOODS).sort()).toEqual(salesThat((order) => !isSaleOver(order)).sort())
})
