import { activitySessions } from '../catalog/activities'
import { catalogItems } from '../catalog/items'
import { clientOf } from '../client'
import { createOrderWorld, UNPAID, WAITING_FOR_CAREGIVER } from '../orders/order-test-world'
import { payments } from './payment-record'

type Outcome = 'paid' | 'failed' | 'delayed'

function createPayWorld() {
  const world = createOrderWorld()
  const { backend, ask } = world
  const create = (orderId: number, channel = 'alipay') =>
    ask('POST', `/api/v1/pay/${channel}/create`, { body: { orderId } })
  /** What somebody presses on the cashier page. */
  const press = async (address: string, outcome: Outcome) => {
    const ticket = new URL(address).searchParams.get('ticket')
    return (await clientOf(backend)('POST', '/api/v1/pay/cashier', { body: { ticket, outcome } }))
      .body
  }
  const paymentsOf = (order_id: number) => backend.transact((db) => db(payments).list({ order_id }))
  /** A place in an activity, ¥19.90 each. */
  const signUp = async (participantCount: number) => {
    const { itemId, sessionId } = backend.transact((db) => {
      const item = db(catalogItems).find({ name: '社区书法歌唱活动' })!
      const session = db(activitySessions).list({ itemId: item.id, cityId: 1 })[1]!
      const booked_slots = session.total_slots - 2
      db(activitySessions).update(session.id, { booked_slots, hostId: 1 })
      return { itemId: item.id, sessionId: session.id }
    })
    const place = { itemId, sessionId, elderId: 1, participantCount, agreedAgreement: true }
    return (await ask('POST', '/api/v1/orders/activity', { body: place })).body
  }
  return { ...world, create, press, paymentsOf, signUp }
}

test('two tabs pay an order once, whatever the channel says how often', async () => {
  const { backend, other, read, create, press, paymentsOf } = createPayWorld()
  const { body: first } = await create(UNPAID)
  const { body: second } = await create(UNPAID)
  expect(first).toEqual({ orderNo: second.orderNo, payMock: true, payUrl: expect.any(String) })
  const page = await backend.fetch(new Request(first.payUrl))
  expect(await page.text()).toContain(`¥${(await read(UNPAID)).prepaid_amount.toFixed(2)}`)

  await press(first.payUrl, 'paid')
  expect((await press(second.payUrl, 'paid')).status).toBe('paid')
  expect(await read(UNPAID)).toMatchObject({ status: 'pending_dispatch' })
  expect((await read(UNPAID)).refund).toBeUndefined()
  expect(paymentsOf(UNPAID)).toHaveLength(1)
  expect((await create(UNPAID)).status).toBe(409)

  const stranger = await other('POST', '/api/v1/pay/alipay/create', { body: { orderId: UNPAID } })
  expect(stranger.status).toBe(404)
  const forged = first.payUrl.replace(/ticket=\d+/, 'ticket=1')
  expect((await backend.fetch(new Request(forged))).status).toBe(410)
})

test('who has gone on to another channel pays there, not at the cashier that is still open', async () => {
  const { read, create, press, paymentsOf } = createPayWorld()
  const { payUrl } = (await create(UNPAID)).body
  const { h5Url } = (await create(UNPAID, 'wechat')).body
  expect((await press(payUrl, 'paid')).status).toBe('failed')
  expect((await read(UNPAID)).status).toBe('pending_payment')
  expect((await press(h5Url, 'paid')).status).toBe('paid')
  expect(paymentsOf(UNPAID)).toMatchObject([
    { channel: 'alipay', status: 'failed' },
    { channel: 'wechat', status: 'paid' },
  ])
})

test('nobody pays for a visit in a city that has stopped', async () => {
  const { backend, create } = createPayWorld()
  const authorise = (action: string) =>
    clientOf(backend, { username: 'hq' })('PUT', '/api/v1/admin/regions/1/authorization', {
      body: { action },
    })
  await authorise('revoke')
  expect((await create(UNPAID)).body.code).toBe('CITY_CLOSED')
  await authorise('restore')
  expect((await create(UNPAID)).status).toBe(200)
})

test('nobody pays for a stopped service, and who has paid waits for staff', async () => {
  const { backend, create, press, read } = createPayWorld()
  const [{ id }] = (await read(UNPAID)).items_snapshot
  const put = (status: 'on' | 'off') =>
    backend.levers.changeRecord({ name: 'catalog_items', id, changes: { status } })
  put('off')
  expect((await create(UNPAID)).body.code).toBe('SERVICE_STOPPED')
  put('on')
  const { payUrl } = (await create(UNPAID)).body
  put('off')
  // The cashier was open: what is paid there counts.
  await press(payUrl, 'paid')
  expect((await read(UNPAID)).dispatch_progress).toEqual({ phase: 'staff' })
  put('on')
  expect((await read(UNPAID)).dispatch_progress.phase).not.toBe('staff')
})

test('nobody pays for a stopped package, though its services are still on sale', async () => {
  const { backend, ask, create } = createPayWorld()
  const { list } = (await ask('GET', '/api/v1/catalog/packages?cityId=1')).body
  const { id } = list.find(({ name }: { name: string }) => name === '每周安心照护套餐')
  const visit = { firstDate: '2026-05-02', firstTime: '09:00', elderCondition: '高血压' }
  const body = { packageId: id, elderId: 1, addressId: 1, agreedAgreement: true, ...visit }
  const order = (await ask('POST', '/api/v1/orders/package', { body })).body.id
  const put = (status: 'on' | 'off') =>
    backend.levers.changeRecord({ name: 'service_packages', id, changes: { status } })
  put('off')
  expect((await create(order)).body.code).toBe('SERVICE_STOPPED')
  put('on')
  expect((await create(order)).status).toBe(200)
})

test('a failed payment makes room for another; a late one arrives by itself', async () => {
  const { wait, read, create, press, paymentsOf } = createPayWorld()
  const { payUrl: failed } = (await create(UNPAID)).body
  await press(failed, 'failed')
  expect((await press(failed, 'paid')).status).toBe('failed')
  const { payUrl } = (await create(UNPAID)).body
  expect(payUrl).not.toBe(failed)
  await press(payUrl, 'delayed')
  expect((await create(UNPAID)).body.payUrl).toBe(payUrl)
  expect((await create(UNPAID, 'wechat')).body.h5Url).toBe(payUrl)
  expect((await read(UNPAID)).status).toBe('pending_payment')
  wait(15)
  expect((await read(UNPAID)).status).toBe('pending_dispatch')
  expect(paymentsOf(UNPAID).map(({ status }) => status)).toEqual(['failed', 'paid'])
})

test('money that comes for a cancelled order goes back', async () => {
  const { wait, act, read, create, press } = createPayWorld()
  const { payUrl } = (await create(UNPAID)).body
  await press(payUrl, 'delayed')
  expect((await act(UNPAID, 'cancel', {})).status).toBe(200)
  expect((await read(UNPAID)).status).toBe('cancelled')
  wait(15)
  const order = await read(UNPAID)
  expect(order).toMatchObject({
    status: 'refunded',
    refund: { amount: order.prepaid_amount, status: 'approved' },
  })
})

test('a place is booked, given back with its money, or gone for who pays too late', async () => {
  const { backend, wait, play, read, act, create, press, signUp } = createPayWorld()
  const first = await signUp(2)
  expect(play(first.id, 'pay')).toEqual(['booked'])
  await act(first.id, 'cancel', {})
  expect(await read(first.id)).toMatchObject({ status: 'refunded', refund: { amount: 39.8 } })

  const late = await signUp(1)
  const { payUrl } = (await create(late.id)).body
  wait(30 * 60)
  backend.transact((db) => {
    const { total_slots } = db(activitySessions).get(late.session_id)!
    db(activitySessions).update(late.session_id, { booked_slots: total_slots })
  })
  expect((await create(late.id)).body.code).toBe('ORDER_CANCELLED')
  await press(payUrl, 'paid')
  expect(await read(late.id)).toMatchObject({ status: 'refunded', refund: { amount: 19.9 } })
})

test('a place that was paid for in time stays, though nobody has looked since', async () => {
  const { wait, read, create, press, signUp } = createPayWorld()
  const { id } = await signUp(2)
  await press((await create(id)).body.payUrl, 'delayed')
  wait(31 * 60)
  expect((await signUp(2)).code).toBe('SESSION_FULL')
  expect((await read(id)).status).toBe('booked')
})

test('an unpaid visit or sign-up ends by itself at its hour', async () => {
  const { backend, read, create, paymentsOf, signUp } = createPayWorld()
  for (const id of [UNPAID, (await signUp(1)).id]) {
    const { scheduled_date, scheduled_time } = await read(id)
    const hour = Date.parse(`${scheduled_date}T${scheduled_time}:00+08:00`)
    backend.levers.setClock(hour - 60_000)
    expect((await read(id)).status).toBe('pending_payment')
    backend.levers.setClock(hour)
    expect((await read(id)).status).toBe('cancelled')
    expect((await create(id)).body.code).toBe('ORDER_CANCELLED')
    expect(paymentsOf(id)).toEqual([])
  }
})

test('an activity begins and ends by itself', async () => {
  const { backend, play, read, signUp } = createPayWorld()
  const { id, scheduled_date, scheduled_time } = await signUp(1)
  play(id, 'pay')
  const statusAt = async (minutes: number) => {
    const begin = Date.parse(`${scheduled_date}T${scheduled_time}:00+08:00`)
    backend.levers.setClock(begin + minutes * 60_000)
    return (await read(id)).status
  }
  expect([await statusAt(-1), await statusAt(1), await statusAt(600)]).toEqual([
    'booked',
    'in_service',
    'completed',
  ])
})

test('refunds of an order are never more than was paid for it', async () => {
  const { backend, play, read, act, paymentsOf } = createPayWorld()
  const id = WAITING_FOR_CAREGIVER
  const { prepaid_amount: paid } = await read(id)
  play(id, 'accept', 'arrive', 'start')
  await act(id, 'refund-request', { reason: '老人不舒服' })
  await act(id, 'refund-request', { reason: '老人不舒服' })
  expect(await read(id)).toMatchObject({
    status: 'refunding',
    refund: { amount: paid, status: 'pending' },
  })
  backend.levers.playRefund({ id, approve: false, rejectReason: '服务已过半' })
  expect(await read(id)).toMatchObject({
    status: 'in_service',
    refund: { status: 'rejected', reason: '服务已过半' },
  })

  play(id, 'end')
  const [payment] = paymentsOf(id)
  const left = (await read(id)).items_snapshot[1].finalPrice - 10
  backend.levers.changeRecord({ name: 'payments', id: payment!.id, changes: { amount: left } })
  backend.levers.playOrder({ id, move: 'complete', undone: true })
  // The refusal of before does not stand in the way.
  expect((await read(id)).refund).toBeUndefined()
  await act(id, 'refund-confirm')
  await act(id, 'refund-confirm')
  expect((await read(id)).refund).toMatchObject({ amount: left, status: 'pending' })
  backend.levers.playRefund({ id, approve: true })
  expect(await read(id)).toMatchObject({ status: 'completed', refund: { status: 'approved' } })
  const all = backend.levers.records('refunds') as unknown as Record<string, number | string>[]
  expect(
    all.filter(({ order_id }) => order_id === id).map(({ amount, status }) => [amount, status]),
  ).toEqual([
    [paid, 'rejected'],
    [left, 'approved'],
  ])
})
