import { clientOf } from '../client'
import {
  createOrderWorld,
  decideCancel,
  HANDWRITING,
  WAITING_FOR_CAREGIVER as OPEN,
  REVIEW,
  WAITING_FOR_VISIT as TAKEN,
} from '../orders/order-test-world'

const WANG = '13800000101'
const ZHAO = '13800000104'

function createWorld() {
  const world = createOrderWorld()
  const known = world.backend.levers.records('notices').at(-1)!.id
  /** What a caregiver has been told of orders since the world began, the oldest first. */
  const told = async (phone: string) => {
    const ask = clientOf(world.backend, { role: 'caregiver', phone })
    const all: { id: number; type: string; title: string; content: string }[] = (
      await ask('GET', '/api/v1/caregiver/notifications')
    ).body
    return all
      .filter(({ id, type }) => id > known && type === 'order')
      .map(({ title, content }) => `${title}：${content}`)
      .reverse()
  }
  return { ...world, told }
}

test('an order that goes to another caregiver is told to both, and to nobody else', async () => {
  const { backend, play, told } = createWorld()
  play(OPEN, 'assign', 'assign')
  backend.levers.playOrder({ id: OPEN, move: 'assign', caregiver: ZHAO })
  expect(await told(WANG)).toEqual([
    expect.stringMatching(/^您有新的派单：.*订单 QH\d+0005/),
    expect.stringMatching(/^订单已被收回：.*无需上门$/),
  ])
  expect(await told(ZHAO)).toEqual([expect.stringMatching(/^您有新的派单/)])
})

test('a new time and a cancellation are told once; a mere wish to cancel is not', async () => {
  const { backend, act, told } = createWorld()
  const visit = { scheduledDate: '2026-05-09', scheduledTime: '15:00' }
  await act(TAKEN, 'reschedule', visit)
  await act(TAKEN, 'reschedule', visit)
  await act(TAKEN, 'cancel-request', { reason: 'other', remark: '家里临时有事，这周都不方便' })
  expect(await told(WANG)).toEqual([expect.stringMatching(/^订单已改期：.*已改到5月9日15:00/)])
  await decideCancel(backend, { approve: true })
  await decideCancel(backend, { approve: true })
  expect((await told(WANG)).slice(1)).toEqual([expect.stringMatching(/^订单已取消：5月9日15:00/)])
})

test.each([
  [false, /^服务继续：.*请继续服务/],
  [true, /^订单已退款：.*服务到此结束/],
])('who serves hears of a refund, and of its end (approved: %p)', async (approve, end) => {
  const { backend, act, play, told } = createWorld()
  play(TAKEN, 'arrive', 'start')
  await act(TAKEN, 'refund-request', { reason: '老人不舒服' })
  backend.levers.playRefund({ id: TAKEN, approve })
  expect(await told(WANG)).toEqual([
    expect.stringMatching(/^家属申请退款/),
    expect.stringMatching(end),
  ])
})

test.each([
  [false, /家属评价了.*订单 QH\d+0004）/],
  [true, /一位家属匿名评价了您的服务/],
])('signature and review are told once (anonymous: %p)', async (isAnonymous, about) => {
  const { ask, act, play, told } = createWorld()
  play(TAKEN, 'arrive', 'start', 'end', 'complete')
  for (let sent = 0; sent < 2; sent++) {
    await act(TAKEN, 'care-log/sign', { agreed: true, signature: HANDWRITING })
    await ask('POST', '/api/v1/reviews', { body: { ...REVIEW, orderId: TAKEN, isAnonymous } })
  }
  expect(await told(WANG)).toEqual([
    expect.stringMatching(/^收入已结算/),
    expect.stringMatching(/^家属已签字/),
    expect.stringMatching(`^您收到一条 4 星评价：${about.source}\n准时上门\n“很细心”$`),
  ])
})
