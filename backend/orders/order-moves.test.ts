import type { OrderStatus } from '@/core/status/order-status'
import { clientOf } from '../client'
import { DAY } from '../core/clock'
import { serviceOrders } from './order-record'
import {
  createOrderWorld,
  decideCancel,
  HANDWRITING,
  REVIEW,
  UNPAID,
  WAITING_FOR_CAREGIVER,
  WAITING_FOR_VISIT,
} from './order-test-world'
import { oweUndone } from './undone'

describe('what a family may do in which status, once or twice, and strangers never', () => {
  const stay = (...statuses: OrderStatus[]) =>
    Object.fromEntries(statuses.map((status) => [status, status]))
  const ahead = stay('pending_dispatch', 'pending_visit', 'pending_service')
  const others = stay('pending_payment', 'booked', 'in_service', 'completed', 'refunding', 'paid')
  const statuses = Object.keys({ ...ahead, ...others }) as OrderStatus[]
  const remark = '家里临时有事，改到下周再约'

  test.each<[string, object, Partial<Record<OrderStatus, OrderStatus>>]>([
    ['cancel', {}, { pending_payment: 'cancelled', booked: 'refunded' }],
    ['cancel-request', { reason: 'casual', remark }, ahead],
    [
      'reschedule',
      { scheduledDate: '2026-05-03', scheduledTime: '10:00' },
      { ...ahead, pending_service: 'pending_visit' },
    ],
    ['refund-request', { reason: '老人不适' }, { in_service: 'refunding' }],
    ['refund-confirm', {}, stay('completed')],
    ['care-log/sign', { signature: HANDWRITING, agreed: true }, stay('completed')],
    ['review', REVIEW, stay('completed')],
  ])('%s', async (action, fields, allowed) => {
    const id = WAITING_FOR_VISIT
    const path = action === 'review' ? '/api/v1/reviews' : `/api/v1/orders/${id}/${action}`
    const body = { ...fields, orderId: id }
    for (const status of statuses) {
      const { backend, ask, other } = createOrderWorld()
      const record = () => backend.transact((db) => db(serviceOrders).get(id)!)
      const items_snapshot = [{ id: 1, name: '助浴', finalPrice: 10, completed: false }]
      // Of those statuses, none is stored with a caregiver who was never asked.
      const caregiver_id = status === 'pending_dispatch' ? undefined : record().caregiver_id
      backend.transact((db) => {
        const order = db(serviceOrders).update(id, { status, items_snapshot, caregiver_id })
        if (status === 'completed') oweUndone(db, order, Date.parse(order.created_at) + DAY)
      })
      expect((await other('POST', path, { body })).status).toBe(404)
      const before = record()

      const answer = await ask('POST', path, { body })
      const to = allowed[status]
      expect([status, answer.status]).toEqual([status, to ? 200 : 409])
      if (!to) expect(record()).toEqual(before)
      else expect([status, record().status]).toEqual([status, to])
      if (to) expect((await ask('POST', path, { body })).status).toBe(200)
    }
  })
})

test('a service from the payment to the signature, as its family sees it', async () => {
  const { backend, ask, wait, play, read, act } = createOrderWorld()
  const id = UNPAID
  expect(play(id, 'pay')).toEqual(['pending_dispatch'])
  expect(await read(id)).toMatchObject({
    pay_mock: true,
    insurance_liability_no: expect.any(String),
    dispatch_progress: { phase: 'pushing', pushed: [{ distance: '1.3公里' }, {}, {}] },
  })
  expect(() => play(id, 'arrive')).toThrow('订单状态已更新')

  play(id, 'accept', 'accept')
  expect(await read(id)).toMatchObject({
    status: 'pending_visit',
    caregiver: { name: '王秀兰', phone: '138****0101' },
    dispatch_progress: { phase: 'accepted', accepted_by: '王秀兰' },
  })
  play(id, 'giveBack')
  const again = await read(id)
  expect(again).toMatchObject({ status: 'pending_dispatch', was_rejected: true })
  expect(again.caregiver).toBeUndefined()

  play(id, 'accept', 'arrive', 'start')
  expect((await ask('GET', `/api/v1/family/orders/${id}/care-log`)).body).toEqual({})
  wait(3600)
  play(id, 'end', 'end')
  backend.levers.playOrder({ id, move: 'complete', undone: true })
  const done = await read(id)
  expect(done).toMatchObject({ status: 'completed', duration_min: 60 })
  expect(done.events.map(({ event }: { event: string }) => event).join(' ')).toBe(
    'created paid accepted accepted arrived service_started completed',
  )
  const recording = await backend.fetch(new Request(done.recordingUrl))
  expect(recording.headers.get('content-type')).toBe('audio/wav')

  // What was told stays unread until it is opened, or its order has gone on by the family's own step.
  const newest = async () => (await ask('GET', '/api/v1/family/notifications')).body.slice(0, 2)
  const told = (read: boolean) =>
    ['有项目未完成，应退款给您', '服务已完成'].map((title) => ({ title, order_id: id, read }))
  expect(await newest()).toMatchObject(told(false))

  for (const signature of ['', HANDWRITING.slice(0, 40), HANDWRITING.replace('png', 'svg')]) {
    expect((await act(id, 'care-log/sign', { signature, agreed: true })).status).toBe(400)
  }
  const signerName = '别人'
  await act(id, 'care-log/sign', { signature: HANDWRITING, agreed: true, signerName })
  const log = (await ask('GET', `/api/v1/family/orders/${id}/care-log`)).body
  expect(log).toMatchObject({
    status: 'signed',
    items: [{ name: '居家助餐', completed: false, reason: expect.stringContaining('累') }],
    photos: [expect.stringMatching(/^http/)],
    signature: { signerName: '林晓雯' },
  })
  const { signatureUrl } = log.signature
  expect((await backend.fetch(new Request(signatureUrl))).status).toBe(200)
  // The caregiver may see it as well, another one not.
  const renew = (phone: string) =>
    clientOf(backend, { role: 'caregiver', phone })(
      'GET',
      `/api/v1/admin/files/refresh?key=${encodeURIComponent(signatureUrl)}`,
    )
  expect([(await renew('13800000101')).status, (await renew('13800000102')).status]).toEqual([
    200, 404,
  ])

  expect(await newest()).toMatchObject(told(true))
})

test('an order that was given back once and taken again is not given back during the service', () => {
  const { play } = createOrderWorld()
  const id = WAITING_FOR_VISIT
  play(id, 'giveBack', 'giveBack', 'accept', 'arrive', 'start')
  expect(() => play(id, 'giveBack')).toThrow('订单状态已更新')
})

test('a visit that is moved from the doorstep to another day begins anew there', async () => {
  const { play, read, act } = createOrderWorld()
  const id = WAITING_FOR_VISIT
  play(id, 'arrive')
  const { scheduled_date: scheduledDate, scheduled_time: scheduledTime } = await read(id)
  await act(id, 'reschedule', { scheduledDate, scheduledTime, elderCondition: '怕冷' })
  expect((await read(id)).status).toBe('pending_service')
  await act(id, 'reschedule', { scheduledDate: '2026-05-09', scheduledTime: '10:00' })
  expect(() => play(id, 'start')).toThrow('订单状态已更新')
  expect(play(id, 'arrive', 'start')).toEqual(['pending_service', 'in_service'])
})

test('one review for an order; the same again is no second one', async () => {
  const { ask, play } = createOrderWorld()
  const id = WAITING_FOR_VISIT
  play(id, 'arrive', 'start', 'end', 'complete')
  const waiting = async () => (await ask('GET', '/api/v1/family/me')).body.pendingReviewCount
  const before = await waiting()
  const review = (more?: object) =>
    ask('POST', '/api/v1/reviews', { body: { ...REVIEW, orderId: id, ...more } })
  const path = `/api/v1/reviews/order?type=service&orderId=${id}`
  expect((await ask('GET', path)).body).toEqual({ review: null, goods: [] })
  expect((await review({ afterSale: 0 })).body.error).toBe('请完成平台服务的分项星级评分')
  expect((await review({ images: ['https://example.com/x.png'] })).status).toBe(404)
  expect([(await review()).status, (await review()).status]).toEqual([200, 200])
  expect((await review({ content: '其实一般' })).status).toBe(409)
  expect((await ask('GET', path)).body.review).toMatchObject({
    star: 4,
    caregiver_star: 4,
    platform_star: 5,
    caregiver_content: '很细心',
  })
  expect(await waiting()).toBe(before - 1)
})

test('staff refuse a cancellation with their reason, and the next one can be granted', async () => {
  const { backend, play, read, act, ask } = createOrderWorld()
  const id = WAITING_FOR_CAREGIVER
  const askToCancel = (remark = '老人住院了，暂时不需要上门') =>
    act(id, 'cancel-request', { reason: 'elder_ill', remark })
  expect((await askToCancel('123456789')).status).toBe(400)
  await askToCancel()
  await askToCancel()
  expect((await read(id)).cancel_request).toEqual({ status: 'pending' })
  const rejectReason = '护理员已在途中'
  await decideCancel(backend, { approve: false, rejectReason })
  expect((await ask('GET', '/api/v1/orders')).body.list[1]).toMatchObject({
    id,
    cancel_request_status: 'rejected',
    cancel_request_reject_reason: rejectReason,
  })

  // A service that begins answers the question itself.
  await askToCancel()
  play(id, 'accept', 'arrive', 'start')
  expect(await read(id)).toMatchObject({
    status: 'in_service',
    cancel_request: { status: 'rejected' },
  })
  // That it was asked before does not make it granted now.
  const again = { reason: 'elder_ill', remark: '老人住院了，暂时不需要上门' }
  const path = `/api/v1/orders/${id}/cancel-request`
  expect((await ask('POST', path, { body: again })).status).toBe(409)
})
