import { activitySessions } from '../catalog/activities'
import { catalogItems } from '../catalog/items'
import { clientOf } from '../client'
import { ownerIn } from '../core/orgs'
import { mallOrders } from '../mall/order-record'
import { createOrderWorld, UNPAID, WAITING_FOR_VISIT } from '../orders/order-test-world'
import { payChannels } from './channels/channel-record'
import { refunds } from './refunds'

const HOUR = 3600
const ACCOUNT = { accountName: '成都分公司', bankName: '工商银行', accountNo: '6222000000001234' }

/** Families of 成都 pay by bank transfer alone, to the city's account or to headquarters'. */
function createTransferWorld(isCitys = true) {
  const world = createOrderWorld()
  const { backend } = world
  backend.transact((db) => {
    const city = ownerIn(db, 1)
    for (const channel of ['wechat', 'alipay'] as const) {
      db(payChannels).insert({ ...city, channel, enabled: false, sandbox: true, values: {} })
    }
    const bank = { channel: 'bank', enabled: true, sandbox: false, values: ACCOUNT } as const
    db(payChannels).insert({ ...bank, ...(isCitys ? city : ownerIn(db, undefined)) })
  })
  const as = (username: string) => {
    const staff = clientOf(backend, { username })
    return async (method: string, path = '', body?: object) => {
      const answer = await staff(method, `/api/v1/admin/finance/transfers${path}`, { body })
      return answer.status === 200 ? answer.body : answer.body.code
    }
  }
  const order = async () => world.read(UNPAID)
  const book = async (reference: string, changes: object = {}, who = 'hq') => {
    const { order_no: orderNo, prepaid_amount: amount } = await order()
    return as(who)('POST', '', { orderNo, amount, reference, ...changes })
  }
  return { ...world, as, order, book }
}

test('an order that waits for a transfer ends when finance says so, not by itself', async () => {
  const { backend, as, order, book, wait } = createTransferWorld()
  wait(6 * 24 * HOUR)
  expect((await order()).status).toBe('pending_payment')
  expect(await as('chengdu')('GET')).toMatchObject({
    awaited: [{ id: UNPAID, is_overdue: true }],
    sees_account: true,
  })
  const { body: inbox } = await clientOf(backend, { username: 'hq' })('GET', '/api/v1/admin/inbox')
  expect(JSON.stringify(inbox.items)).toContain('请核对银行转账是否到账')
  // It counts where it is booked.
  expect(inbox.counts.transfer).toBe(1)
  expect(inbox.badgeMap.transfer).toContain('/admin/finance')
  expect(await as('chengdu')('POST', `/${UNPAID}/missing`)).toEqual({ ok: true })
  expect((await order()).status).toBe('cancelled')

  // It had come after all.
  expect(await book('ICBC-1')).toEqual({ isPaid: false })
  expect(await order()).toMatchObject({ status: 'refunded' })
  backend.levers.checkBooks(undefined)
})

test('an order that could be paid online ends by itself, also where the other channel is closed', async () => {
  const { backend, ask, as, order, book, wait } = createTransferWorld()
  backend.transact((db) => {
    const { id } = db(payChannels).find({ city_id: 1, channel: 'wechat' })!
    db(payChannels).update(id, { enabled: true })
  })
  // So nobody is asked to transfer money for it.
  const closed = await ask('GET', `/api/v1/pay/channel-status?channel=alipay&orderId=${UNPAID}`)
  expect(closed.body).toEqual({ enabled: false })
  wait(6 * 24 * HOUR)
  expect((await order()).status).toBe('cancelled')
  expect((await as('chengdu')('GET')).awaited).toEqual([])
  // A transfer for it goes back like any other.
  expect(await book('ICBC-1')).toEqual({ isPaid: false })
  expect((await order()).status).toBe('refunded')
  backend.levers.checkBooks(undefined)
})

test('a transfer that is booked after the visit was due goes back, and nobody is sent', async () => {
  const { backend, order, book, wait } = createTransferWorld()
  wait(6 * 24 * HOUR)
  expect(await book('ICBC-1')).toEqual({ isPaid: false })
  expect((await order()).status).toBe('refunded')
  backend.levers.checkBooks(undefined)
})

test('a transfer pays its order once, and what it does not pay goes back', async () => {
  const { backend, order, book } = createTransferWorld()
  expect(await book('ICBC-1', { amount: 1 })).toEqual({ isPaid: false })
  expect((await order()).status).toBe('pending_payment')
  expect(await book('ICBC-1')).toBe('REFERENCE_TAKEN')
  expect(await book('ICBC-2')).toEqual({ isPaid: true })
  expect((await order()).status).toBe('pending_dispatch')
  expect(await book('ICBC-3')).toEqual({ isPaid: false })
  expect((await order()).status).toBe('pending_dispatch')
  backend.levers.checkBooks(undefined)
})

test('who waits for a transfer stays signed up when others come', async () => {
  const { backend, ask, read, wait, as } = createTransferWorld()
  const { itemId, sessionId } = backend.transact((db) => {
    const { id } = db(catalogItems).find({ name: '社区书法歌唱活动' })!
    return { itemId: id, sessionId: db(activitySessions).list({ itemId: id, cityId: 1 })[1]!.id }
  })
  const place = { itemId, sessionId, participantCount: 1, agreedAgreement: true }
  const join = async (elderId: number) =>
    (await ask('POST', '/api/v1/orders/activity', { body: { ...place, elderId } })).body.id
  const first = await join(1)
  wait(HOUR)
  expect(await join(2)).toBeGreaterThan(first)
  const { order_no: orderNo, prepaid_amount: amount } = await read(first)
  expect(await as('hq')('POST', '', { orderNo, amount, reference: 'ICBC-1' })).toEqual({
    isPaid: true,
  })
  expect((await read(first)).status).toBe('booked')
})

test('money that comes twice goes back and decides nothing else', async () => {
  const { backend, ask, act, play, read, as } = createTransferWorld()
  const id = WAITING_FOR_VISIT
  const { order_no: orderNo, prepaid_amount: amount } = await read(id)
  play(id, 'arrive', 'start')
  await act(id, 'refund-request', { reason: '老人不舒服' })
  expect(await as('hq')('POST', '', { orderNo, amount, reference: 'ICBC-1' })).toEqual({
    isPaid: false,
  })
  expect((await read(id)).status).toBe('refunding')

  // Finance still has its say on what the family has asked for.
  const refund = backend.transact((db) => db(refunds).find({ order_id: id })!)
  const path = `/api/v1/admin/finance/refunds/${refund.id}/review`
  await clientOf(backend, { username: 'hq' })('POST', path, { body: { approve: true } })
  await as('hq')('POST', '', { orderNo, amount, reference: 'ICBC-2' })
  const { list } = (await ask('GET', '/api/v1/orders?pageSize=50')).body
  const card = list.find((one: { id: number }) => one.id === id)
  expect(card).toMatchObject({ status: 'refunded', refunded_amount: amount })
  backend.levers.checkBooks(undefined)
})

test('only families whose transfer can be booked are shown the account', async () => {
  const { backend, ask } = createTransferWorld()
  const goods = backend.transact((db) => db(mallOrders).find({ status: 'pending_payment' })!)
  const closed = await ask('POST', `/api/v1/mall/orders/${goods.id}/pay`, {
    body: { channel: 'wechat' },
  })
  expect(closed.body).toMatchObject({ code: 'CHANNEL_CLOSED' })
  expect(closed.body.message).not.toContain(ACCOUNT.accountNo)
  const path = `/api/v1/pay/channel-status?channel=wechat&orderId=${UNPAID}`
  expect((await ask('GET', path)).body.offline).toEqual(ACCOUNT)
})

test('whose account it is books what comes to it', async () => {
  const { backend, as, book, wait } = createTransferWorld(false)
  expect(await book('ICBC-1', {}, 'chongqing')).toBe('NOT_FOUND')
  expect(await book('ICBC-1', {}, 'chengdu-dispatch')).toBe('FORBIDDEN')
  expect(await book('ICBC-1', {}, 'chengdu')).toBe('NOT_OWN_ACCOUNT')
  // Its console draws no button for that.
  expect((await as('chengdu')('GET')).sees_account).toBe(false)
  expect((await as('hq')('GET')).sees_account).toBe(true)
  // Nor is a city asked what it cannot see.
  wait(6 * 24 * HOUR)
  const asked = async (username: string) =>
    JSON.stringify((await clientOf(backend, { username })('GET', '/api/v1/admin/inbox')).body)
  expect(await asked('hq')).toContain('请核对银行转账是否到账')
  expect(await asked('chengdu')).not.toContain('请核对银行转账是否到账')
  // Headquarters can, though it is too late for the visit.
  expect(await book('ICBC-1')).toEqual({ isPaid: false })
})
