import { createBackend } from '../backend'
import { clientOf } from '../client'
import { MINUTE } from '../core/clock'
import type { OrderRecord } from '../orders/order-record'
import { uploadAs } from './test-media'

const LI = { role: 'caregiver', phone: '13800000103' } as const
const WANG = { role: 'caregiver', phone: '13800000101' } as const
const LIN = { role: 'family', phone: '13800000001' } as const
const ZHOU = { role: 'family', phone: '13800000002' } as const
const SESSION = '/api/v1/caregiver/liveness/session'

async function beginCheck() {
  const backend = createBackend({ levers: true })
  const ask = clientOf(backend, LI)
  const me = (await ask('GET', '/api/v1/caregiver/me')).body
  const proof = {
    sessionId: (await ask('POST', SESSION)).body.sessionId,
    videoKey: await uploadAs(backend, LI, 'video/mp4'),
    idCardFrontKey: me.id_card_front_key,
    name: me.name,
    idCardNo: me.id_card_no,
  }
  const verify = (changes = {}) =>
    ask('POST', '/api/v1/caregiver/liveness/verify', { body: { ...proof, ...changes } })
  return { backend, ask, verify }
}

test('only her own video, card, name and session pass', async () => {
  const { backend, verify } = await beginCheck()
  for (const changes of [
    { videoKey: await uploadAs(backend, WANG, 'video/mp4') },
    { videoKey: await uploadAs(backend, LI, 'image/png') },
    { idCardFrontKey: await uploadAs(backend, WANG, 'image/png') },
    { name: '王秀兰' },
    { idCardNo: '510105195202082762' },
    { sessionId: (await clientOf(backend, WANG)('POST', SESSION)).body.sessionId },
  ]) {
    expect([changes, (await verify(changes)).status]).toEqual([changes, 400])
  }
  expect((await verify()).status).toBe(200)
})

test('a session outlives a refusal and repeats its pass for 30 minutes; a video passes once', async () => {
  const { backend, ask, verify } = await beginCheck()
  backend.levers.failLiveness({ phone: LI.phone })
  expect((await verify()).body.code).toBe('LIVENESS_FAILED')
  const passed = await verify()
  expect([passed.status, await verify()]).toEqual([200, passed])
  const { sessionId } = (await ask('POST', SESSION)).body
  expect((await verify({ sessionId })).body.code).toBe('VIDEO_USED')
  backend.levers.advanceClock(30 * MINUTE)
  expect((await verify()).body.code).toBe('LIVENESS_SESSION_EXPIRED')
})

test('the face check of each working day repeats no reminder of the re-check', async () => {
  const { backend, ask, verify } = await beginCheck()
  backend.levers.setCaregiver({ phone: LI.phone, ordersSinceRecheck: 4 })
  const reminders = async () => {
    await ask('GET', '/api/v1/caregiver/hall')
    const { body } = await ask('GET', '/api/v1/caregiver/notifications')
    return body.filter(({ title }: { title: string }) => title === '活体复检提醒').length
  }
  expect(await reminders()).toBe(1)
  backend.levers.advanceClock(MINUTE)
  expect((await verify()).status).toBe(200)
  expect(await reminders()).toBe(1)
})

test('a family verifies once, with its own photos and phone and a number that is nobody else’s', async () => {
  const backend = createBackend({ levers: true })
  const ask = clientOf(backend, ZHOU)
  const body = {
    realName: '周玉珍',
    idCardNo: '510105195202082762',
    phone: ZHOU.phone,
    idCardFrontKey: await uploadAs(backend, ZHOU, 'image/png'),
    idCardBackKey: await uploadAs(backend, ZHOU, 'image/png'),
  }
  const send = async (changes = {}) =>
    (await ask('POST', '/api/v1/family/verify-identity', { body: { ...body, ...changes } })).status
  expect([
    await send({ idCardBackKey: '' }),
    await send({ idCardFrontKey: await uploadAs(backend, LIN, 'image/png') }),
    await send({ idCardNo: '510105195202082763' }),
    await send({ phone: LIN.phone }),
    await send({ idCardNo: '510199198503120025' }),
    await send(),
    await send(),
    await send({ realName: '周建国' }),
  ]).toEqual([400, 400, 400, 400, 409, 200, 200, 409])

  await ask('PUT', '/api/v1/family/basic-profile', { body: { realName: '老周' } })
  expect((await ask('GET', '/api/v1/family/me')).body).toMatchObject({
    id_verified: true,
    real_name: '周玉珍',
  })
})

test('the fifth completed order brings the re-check, and its repeat counts for nothing', async () => {
  const backend = createBackend({ levers: true })
  const ask = clientOf(backend, WANG)
  backend.levers.setCaregiver({ phone: WANG.phone, ordersSinceRecheck: 4 })
  for (const move of ['arrive', 'start', 'end'] as const) backend.levers.playOrder({ id: 4, move })
  const order = backend.levers.records('service_orders').find(({ id }) => id === 4) as OrderRecord
  const report = order.items_snapshot.map(({ name }) => ({ name, completed: true }))
  const complete = () => ask('POST', '/api/v1/caregiver/orders/4/complete', { body: { report } })
  expect([(await complete()).status, (await complete()).status]).toEqual([200, 200])
  expect((await ask('GET', '/api/v1/caregiver/liveness/recheck/status')).body).toMatchObject({
    passedOrders: 5,
    required: true,
  })
})
