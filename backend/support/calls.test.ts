import { clientOf } from '../client'
import {
  createOrderWorld,
  WAITING_FOR_CAREGIVER,
  WAITING_FOR_VISIT,
} from '../orders/order-test-world'

const PATH = '/api/v1/call/privacy'
const COMPLETED = 1

function createWorld() {
  const world = createOrderWorld()
  const { backend, ask } = world
  const nurse = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const dial = (by = ask, initiator = 'family', orderId = WAITING_FOR_VISIT) =>
    by('POST', `${PATH}/dial`, { body: { orderId, initiator } })
  const hangUp = (callId: string | null, by = ask) =>
    by('POST', `${PATH}/hangup`, { body: { orderId: WAITING_FOR_VISIT, callId } })
  const list = (by = ask) => by('GET', `${PATH}/records?orderId=${WAITING_FOR_VISIT}`)
  const hear = async (url: string) => (await backend.fetch(new Request(url))).status
  return { ...world, nurse, dial, hangUp, list, hear }
}

test('both parties see a call and hear it for some minutes, and never a real number', async () => {
  const { ask, other, nurse, dial, hangUp, list, wait, hear } = createWorld()
  const { body: session } = await dial()
  expect(session.status).toBe('connected')
  wait(65)
  await hangUp(session.callId)
  wait(5)
  await hangUp(session.callId, nurse)

  const { items } = (await list(nurse)).body
  expect(items).toMatchObject([{ status: 'ended', duration: 65, callerType: 'family' }])
  expect((await list()).body.items).toEqual(items)
  const path = `${PATH}/record/${items[0].id}`
  const { body: record } = await ask('GET', path)
  expect(JSON.stringify([session, items, record])).not.toMatch(/13800000/)
  expect((await other('GET', path)).status).toBe(404)

  expect(await hear(record.recordingUrl)).toBe(200)
  expect(await hear(record.recordingUrl.replace('until=', 'until=9'))).toBe(403)
  wait(600)
  expect(await hear(record.recordingUrl)).toBe(403)
})

test('only the parties of an accepted, running order dial, and only on an open line', async () => {
  const { backend, ask, other, nurse, dial, hangUp, list } = createWorld()
  const refusals = [
    await dial(other),
    await list(other),
    await hangUp(null, other),
    await dial(nurse, 'family'),
    await dial(ask, 'family', WAITING_FOR_CAREGIVER),
    await dial(ask, 'family', COMPLETED),
  ]
  backend.levers.changeRecord({ name: 'privacy_settings', id: 1, changes: { enabled: false } })
  refusals.push(await dial())
  expect(refusals.map(({ status }) => status)).toEqual([404, 404, 404, 403, 409, 409, 409])
  expect((await list()).body.items).toEqual([])
})

test('a refund that is asked for during the service cuts no line until it is paid', async () => {
  const { backend, ask, nurse, dial, play, act } = createWorld()
  const id = WAITING_FOR_VISIT
  const lines = async () => {
    const answers = [
      await dial(),
      await dial(nurse, 'caregiver'),
      await ask('POST', `/api/v1/orders/${id}/messages`, { body: { content: '请先停一下' } }),
      await nurse('POST', `/api/v1/caregiver/orders/${id}/messages`, { body: { content: '好' } }),
    ]
    const call = { body: { orderId: id, callerType: 'caregiver' } }
    const { canCall } = (await nurse('POST', '/api/v1/call/start', call)).body
    const { elder_allergy_history } = (await nurse('GET', `/api/v1/caregiver/orders/${id}`)).body
    const running = (await ask('GET', '/api/v1/orders?active=1')).body.list
    return [
      ...answers.map(({ status }) => status),
      canCall,
      elder_allergy_history !== undefined,
      running.some((order: { id: number }) => order.id === id),
    ]
  }
  play(id, 'arrive', 'start')
  await act(id, 'refund-request', { reason: '老人不适' })
  expect(await lines()).toEqual([200, 200, 200, 200, true, true, true])
  backend.levers.playRefund({ id, approve: true })
  expect(await lines()).toEqual([409, 409, 409, 409, false, false, false])
})

test('a call that rings is answered, refused, given up or runs out', async () => {
  const { backend, dial, hangUp, list, wait } = createWorld()
  backend.levers.setPrivacyLine({ dials: 'waiting' })
  await dial()
  backend.levers.playCallee('answer')
  wait(10)
  backend.levers.playCallee('hangUp')
  await dial()
  backend.levers.playCallee('reject')
  await dial()
  await hangUp(null)
  expect((await list()).body.items[0].status).toBe('missed')
  await dial()
  wait(60)
  expect((await list()).body.items).toMatchObject([
    { status: 'missed', hasRecording: false },
    { status: 'missed' },
    { status: 'rejected', duration: null },
    { status: 'ended', duration: 10, hasRecording: true },
  ])
})

test('a caregiver who takes an order over does not see the calls of the one before', async () => {
  const { backend, nurse, dial, list, play } = createWorld()
  await dial(nurse, 'caregiver')
  play(WAITING_FOR_VISIT, 'giveBack')
  const phone = '13800000104'
  backend.levers.playOrder({ id: WAITING_FOR_VISIT, move: 'accept', caregiver: phone })
  const next = clientOf(backend, { role: 'caregiver', phone })
  expect((await list(next)).body.items).toEqual([])
  expect((await list(nurse)).status).toBe(404)
  expect((await list()).body.items).toHaveLength(1)
})

test('the recording of a voice call needs a ticket, which only its parties get', async () => {
  const { ask, other, hear } = createWorld()
  const list = `/api/v1/call/records?orderId=${COMPLETED}`
  const [talked, missed] = (await ask('GET', list)).body.records
  const ticket = (id: number, by = ask) => by('POST', `/api/v1/call/recordings/${id}/play-ticket`)
  const refusals = [
    await other('GET', list),
    await ticket(talked.id, other),
    await ticket(missed.id),
  ]
  expect(refusals.map(({ status }) => status)).toEqual([404, 404, 409])
  const address = `http://localhost${(await ticket(talked.id)).body.path}`
  expect(await hear(address)).toBe(200)
  expect(await hear(address.replace(`/${talked.id}/`, `/${missed.id}/`))).toBe(403)
})
