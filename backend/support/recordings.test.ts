import { clientOf } from '../client'
import { createOrderWorld, WAITING_FOR_VISIT as ORDER } from '../orders/order-test-world'

const NURSE = { role: 'caregiver', phone: '13800000101' }
const VOICE = '/api/v1/admin/config/trtc'
const PRIVACY = '/api/v1/admin/config/privacy'

function createWorld() {
  const world = createOrderWorld()
  const { backend, ask, wait } = world
  const as = (username: string) => clientOf(backend, { username })
  const hq = as('hq')
  const nurse = clientOf(backend, NURSE)
  const set = async (path: string, changes: object) =>
    hq('PUT', path, { body: { ...(await hq('GET', path)).body, ...changes } })
  const listed = async (path: string, by = hq) =>
    (await by('GET', `/api/v1/admin/${path}`)).body.items
  async function talk() {
    const start = { body: { orderId: ORDER, callerType: 'family' } }
    const { callSessionId } = (await ask('POST', '/api/v1/call/start', start)).body
    await nurse('POST', '/api/v1/call/answer', { body: { callSessionId, action: 'accept' } })
    wait(61)
    await ask('POST', '/api/v1/call/end', { body: { callSessionId } })
    return (await listed('call-recordings'))[0]
  }
  async function dial() {
    const body = { orderId: ORDER, initiator: 'family' }
    await ask('POST', '/api/v1/call/privacy/dial', { body })
    wait(20)
    await ask('POST', '/api/v1/call/privacy/hangup', { body })
    return (await listed('call-recordings'))[0]
  }
  const fetch = (path: string, init?: RequestInit) =>
    backend.fetch(new Request(`http://localhost${path}`, init))
  return { ...world, as, hq, set, listed, talk, dial, fetch }
}

test('the settings decide whether a new call is made and recorded', async () => {
  const { ask, set, talk, dial } = createWorld()
  expect(await talk()).toMatchObject({ status: 'completed', recording: 'off' })
  await set(VOICE, { recordingEnabled: true })
  expect(await talk()).toMatchObject({ recording: 'done', recordingDuration: 61_000 })
  await set(VOICE, { recordingCos: { bucket: '', region: '', appId: 0 } })
  expect((await talk()).recordingFailReason).toMatch(/^录制通道不全/)
  await set(VOICE, { enabled: false })
  const start = { body: { orderId: ORDER, callerType: 'family' } }
  expect((await ask('POST', '/api/v1/call/start', start)).body.reason).toBe('unconfigured')

  expect(await dial()).toMatchObject({ channel: 'privacy', status: 'completed', recording: 'done' })
  await set(PRIVACY, { record_enabled: false })
  expect(await dial()).toMatchObject({ channel: 'privacy', recording: 'off' })
})

test("a recording that fails is told on the call board of the order's city", async () => {
  const { as, hq, set, talk, listed } = createWorld()
  const told = (by = hq) => listed('inbox?boardKey=call', by)
  const before = await told()
  await set(VOICE, { recordingEnabled: true })
  await talk()
  expect(await told()).toEqual(before)
  await set(VOICE, { recordingCos: { bucket: '', region: '', appId: 0 } })
  const { id } = await talk()
  expect(await told(as('chengdu'))).toMatchObject([
    { id: `call-${id}`, orderId: ORDER, summary: expect.stringContaining('录制通道不全') },
    ...before,
  ])
  expect(await told(as('chongqing'))).toEqual([])
})

test('the callback finishes a recording only with its token', async () => {
  const { backend, hq, talk, listed, fetch } = createWorld()
  backend.levers.setVoiceService({ real: true, recordingEnabled: true })
  const { roomId, recording } = await talk()
  const tell = async (token: string) => {
    const sent = { method: 'POST', body: JSON.stringify({ roomId }) }
    const { status } = await fetch(`/api/v1/call/recording-callback?token=${token}`, sent)
    return [status, (await listed('call-recordings'))[0].recording]
  }
  expect(recording).toBe('pending_file')
  expect(await tell('guess')).toEqual([403, 'pending_file'])
  expect(await tell((await hq('GET', VOICE)).body.recordingCallbackToken)).toEqual([200, 'done'])
})

test('secrets stay locked, an empty one is kept, and a wrong number is refused by name', async () => {
  const { backend, as, hq, set } = createWorld()
  const secret = 'whole-secret-9876'
  await set(VOICE, { secretKey: secret })
  await set(VOICE, { secretKey: '' })
  await set(PRIVACY, { app_key: secret, app_secret: secret })
  const answers = [(await hq('GET', VOICE)).body, (await hq('GET', PRIVACY)).body]
  expect(answers).toMatchObject([{ secretKey: '****9876' }, { app_secret: '****9876' }])
  const stored = ['voice_settings', 'privacy_settings', 'operation_log'].map(backend.levers.records)
  expect(JSON.stringify([answers, stored])).not.toContain(secret)

  for (const [changes, words] of [
    [{ roomExpireSec: 5 }, 'UserSig'],
    [{ devMockRoomId: null }, 'dev 联调房间号'],
    [{ sdkAppId: 0 }, 'SDKAppID'],
  ] as const) {
    expect((await set(VOICE, changes)).body.error).toContain(words)
  }
  const asks = ['hq-ops', 'hq-cs', 'chengdu'].map(
    async (name) => (await as(name)('GET', VOICE)).status,
  )
  expect(await Promise.all(asks)).toEqual([200, 403, 403])
})

test('a city hears and downloads the very file of its caregiver; nobody else gets a ticket', async () => {
  const { backend, as, ask, play, listed, dial, fetch, wait } = createWorld()
  const privacy = await dial()
  play(ORDER, 'arrive', 'start')
  const form = new FormData()
  form.append('recording', new Blob(['all that was said'], { type: 'audio/webm' }), 'a.webm')
  form.append('departure_source', 'manual')
  const headers = { authorization: `Bearer ${backend.levers.signIn(NURSE).token}` }
  await fetch(`/api/v1/caregiver/orders/${ORDER}/end`, { method: 'POST', headers, body: form })

  const [upload] = await listed('service-recordings', as('chengdu'))
  expect(upload).toMatchObject({ orderId: ORDER, hasFile: true })
  const ticket = `/api/v1/call/service-recordings/${upload.id}/play-ticket`
  const inspecting = { headers: { 'x-inspect-region': '1' } }
  expect((await as('hq')('POST', ticket, inspecting)).status).toBe(200)
  const { path } = (await as('chengdu')('POST', ticket)).body
  const saved = await fetch(`${path}&dl=1`)
  expect(saved.headers.get('content-disposition')).toContain(`svc_${upload.id}.webm`)
  expect(await saved.text()).toBe('all that was said')
  wait(600)
  expect((await fetch(path)).status).toBe(403)

  const asks = [
    ['POST', ticket],
    ['POST', '/api/v1/call/recordings/2/play-ticket'],
    ['GET', `/api/v1/call/privacy/record/${privacy.id}`],
  ] as const
  const statuses = (by: typeof ask) =>
    Promise.all(asks.map(async ([method, address]) => (await by(method, address)).status))
  expect(await statuses(as('chengdu'))).toEqual([200, 200, 200])
  expect(await statuses(as('chongqing'))).toEqual([404, 404, 404])
  expect(await statuses(as('hospital'))).toEqual([403, 404, 404])
  expect(await statuses(ask)).toEqual([403, 200, 200])
  expect(await listed('call-recordings', as('chongqing'))).toEqual([])
})

test('calls of both kinds are paged as one list, and found by order and day', async () => {
  const { dial, talk, listed } = createWorld()
  const { orderNo } = await dial()
  await talk()
  const ids = async (query: string) =>
    (await listed(`call-recordings?${query}`)).map(
      ({ channel, id }: { channel: string; id: number }) => channel + id,
    )
  for (const query of [
    `orderId=${ORDER}`,
    `orderId=${orderNo.replace(/\D/g, '')}`,
    'from=2026-05-01&to=2026-05-01',
    'page=1&pageSize=2',
  ]) {
    expect(await ids(query)).toEqual(['trtc4', 'privacy1'])
  }
  expect(await ids('page=2&pageSize=2')).toEqual(['trtc3', 'trtc2'])
})
