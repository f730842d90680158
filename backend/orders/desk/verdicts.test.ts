import { clientOf } from '../../client'
import { createOrderWorld, decideCancel, REVIEW, WAITING_FOR_VISIT } from '../order-test-world'

const ID = WAITING_FOR_VISIT
const REQUESTS = '/api/v1/admin/order-cancel-requests'
const REVIEWS = '/api/v1/admin/reviews'

function world() {
  const orders = createOrderWorld()
  const as = (username: string) => clientOf(orders.backend, { username })
  return { ...orders, as, hq: as('hq') }
}

test('requests are counted within the filters, and decided once, by their city’s dispatchers', async () => {
  const { backend, act, as, hq, read, wait } = world()
  backend.levers.addBusyDays(undefined)
  await act(ID, 'cancel-request', { reason: 'casual', remark: '老人这几天去女儿家住了' })
  const list = async (query: string, ask = hq) => (await ask('GET', `${REQUESTS}?${query}`)).body
  expect(await list('page=1&status=pending&cityId=1')).toMatchObject({
    total: 2,
    list: [{ order_id: ID, reason_text: '临时有事', caregiver_name: '王秀兰' }, {}],
    counts: [{ status: 'pending', c: 2 }, { c: 1 }, { c: 1 }],
  })
  expect((await list('from=2026-05-01&to=2026-05-01')).list[0].order_id).toBe(ID)
  expect((await list('from=2026-05-02')).total).toBe(0)
  expect((await list('cityId=1', as('chongqing'))).total).toBe(0)

  wait(60)
  const visit = { scheduledDate: '2026-05-04', scheduledTime: '10:00' }
  expect((await act(ID, 'reschedule', visit)).status).toBe(200)
  expect((await list('')).list[0]).toMatchObject({ order_id: ID, moved_since: true })

  const { id } = (await list('')).list[0]
  const decide = async (username: string, body: object) =>
    (await as(username)('POST', `${REQUESTS}/${id}/review`, { body })).status
  expect(await decide('chongqing', { approve: true })).toBe(404)
  expect(await decide('chengdu-finance', { approve: true })).toBe(403)
  expect(await decide('chengdu', { approve: 'false' })).toBe(400)
  expect(await decide('chengdu', { approve: false, rejectReason: ' 不能取消 ' })).toBe(400)
  expect(await decide('chengdu', { approve: false, rejectReason: '护理员已出发' })).toBe(200)
  expect((await decideCancel(backend, { approve: true })).status).toBe(409)
  expect((await read(ID)).status).toBe('pending_visit')
  expect((await list('')).list[0]).toMatchObject({ status: 'rejected', handled_by_name: '罗成' })
})

async function reviewed(said: object) {
  const made = world()
  const { backend, ask, play, hq } = made
  play(ID, 'arrive', 'start', 'end', 'complete')
  const wang = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  /** All that reaches the caregiver. */
  const hers = async () => ({
    score: (await wang('GET', '/api/v1/caregiver/behavior-score')).body.behavior_score,
    reviews: (await wang('GET', '/api/v1/caregiver/reviews')).body.count,
    told: JSON.stringify(backend.levers.records('notices')).split('星评价').length,
  })
  const before = await hers()
  const review = (more = said) =>
    ask('POST', '/api/v1/reviews', { body: { ...REVIEW, orderId: ID, ...more } })
  const { id } = (await review()).body
  const send = (step: string, body = {}) => hq('POST', `${REVIEWS}/${id}/${step}`, { body })
  return { ...made, id, hers, before, review, send }
}

test('a held review counts only once it is approved, and no more once it is deleted', async () => {
  const { id, hq, hers, before, review, send } = await reviewed({ content: '让我加 微信' })
  expect(await hers()).toEqual(before)
  expect((await hq('GET', '/api/v1/admin/inbox?boardKey=review')).body.items).toMatchObject([
    { title: '评价含敏感词，待审核', orderId: ID },
  ])
  expect((await hq('GET', `/api/v1/admin/orders/${ID}`)).body.review.review_status).toBe('pending')

  const body = { action: 'approve', ids: [1, id, id, 999] }
  expect((await hq('POST', `${REVIEWS}/batch`, { body })).body).toEqual({ changed: 1 })
  expect([(await send('approve')).status, (await send('reject')).status]).toEqual([200, 409])
  const { score, reviews, told } = before
  expect(await hers()).toEqual({ score: score + 1, reviews: reviews + 1, told: told + 1 })

  await send('delete')
  expect(await hers()).toEqual(before)
  const { body: next } = await review({ caregiverStar: 5 })
  expect(await hers()).toMatchObject({ score: score + 2, reviews: reviews + 1 })
  const inbox = async () => (await hq('GET', '/api/v1/admin/inbox?boardKey=review')).body.items
  expect(await inbox()).toHaveLength(1)
  await hq('POST', `${REVIEWS}/${next.id}/delete`)
  expect(await inbox()).toEqual([])
})

test('a rejected review is hidden from its family, and has no points to take back', async () => {
  const { ask, hers, before, send } = await reviewed({ platformContent: '黑心平台' })
  await send('reject')
  expect((await ask('GET', '/api/v1/reviews/my')).body.hiddenOrderIds).toEqual([ID])
  await send('delete')
  expect(await hers()).toEqual(before)
})

test('an anonymous name is never sent, and only headquarters’ administrator moderates', async () => {
  const { backend, id, as, hq } = await reviewed({ isAnonymous: true })
  const wang = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const { order_no } = (await hq('GET', `/api/v1/admin/orders/${ID}`)).body
  for (const path of ['reviews', 'behavior-score']) {
    const { body } = await wang('GET', `/api/v1/caregiver/${path}`)
    expect(JSON.stringify(body)).not.toContain(order_no)
  }
  const { list } = (await as('chengdu')('GET', `${REVIEWS}?type=service`)).body
  expect(list.map((one: { user_name?: string }) => one.user_name)).toEqual([undefined, '晓雯'])
  expect(JSON.stringify((await hq('GET', `${REVIEWS}/${id}`)).body)).not.toContain('晓雯')
  expect((await as('chongqing')('GET', `${REVIEWS}/${id}`)).status).toBe(404)
  for (const username of ['chengdu', 'hq-ops']) {
    expect((await as(username)('POST', `${REVIEWS}/${id}/hide`)).status).toBe(403)
  }
})

test('the detail names the room of the order’s last call', async () => {
  const { ask, hq } = world()
  const body = { orderId: ID, callerType: 'family' }
  const { roomId } = (await ask('POST', '/api/v1/call/start', { body })).body
  expect((await hq('GET', `/api/v1/admin/orders/${ID}`)).body.trtc).toEqual({
    canCall: true,
    real: false,
    roomId: expect.closeTo(roomId),
  })
})
