import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { login } from '../auth/login'
import { clientOf } from '../client'
import { ownOr404, Refusal } from './answer'
import { type Area, createPlatform, type PlatformOptions } from './platform'
import { smsOutbox } from './sms'
import { collection, type Row } from './store'

interface Note extends Row {
  accountId?: number
  text: string
}

const notes = collection<Note>('notes')

/** Stands for any feature: it changes records, sends a message, and may fail half-way. */
const notebook: Area = {
  name: 'notebook',
  routes(api) {
    api.post('/api/v1/notes', 'public', ({ db, caller, body, now }) => {
      const text = String(body.text)
      const note = db(notes).insert({ accountId: caller?.id, text })
      db(smsOutbox).insert({ phone: '13800000001', text, at: now })
      const refusal = new Refusal(400, 'REFUSED', '不行')
      if (text === 'crash') throw new Error('half-way')
      if (text === 'full') throw Object.assign(new Error('no room'), { code: 'SQLITE_FULL' })
      if (text === 'refuse') throw refusal
      if (text === 'refuse and keep') return refusal.answer
      return note
    })
    api.get('/api/v1/notes/:id', 'family', ({ db, caller, params }) =>
      ownOr404(db(notes).get(Number(params.id)), ({ accountId }) => accountId === caller.id),
    )
  },
}

const family = { role: 'family', phone: '13800000001' } as const
const otherFamily = { role: 'family', phone: '13800000002' } as const

const folder = mkdtempSync(join(tmpdir(), 'backend-'))
const open = (options: PlatformOptions = {}) => createPlatform([login, notebook], options)
const texts = ({ levers }: ReturnType<typeof open>) =>
  (levers.records('notes') as Note[]).map(({ text }) => text)

afterAll(() => rmSync(folder, { recursive: true }))

test('a request changes everything or nothing, in memory, in the file and in the outbox', async () => {
  const file = join(folder, 'atomic.db')
  const log = jest.spyOn(console, 'error').mockImplementation()
  const sent: string[] = []
  const backend = open({ file, onSms: ({ text }) => void sent.push(text) })
  const ask = clientOf(backend, family)

  const statuses: number[] = []
  for (const text of ['first', 'crash', 'full', 'refuse', 'refuse and keep', 'last']) {
    statuses.push((await ask('POST', '/api/v1/notes', { body: { text } })).status)
  }
  expect(statuses).toEqual([200, 500, 507, 400, 400, 200])
  expect(log).toHaveBeenCalledTimes(2)

  const kept = ['first', 'refuse and keep', 'last']
  expect(texts(backend)).toEqual(kept)
  expect(sent).toEqual(kept)
  backend.close()

  const reopened = open({ file })
  expect(texts(reopened)).toEqual(kept)

  // An id is never given twice, even when its record was the last one and is gone.
  const lastId = reopened.transact((db) => {
    const last = db(notes).list().at(-1)!
    db(notes).remove(last.id)
    return last.id
  })
  reopened.close()
  const again = open({ file })
  const { body } = await clientOf(again, family)('POST', '/api/v1/notes', { body: { text: 'new' } })
  expect(body.id).toBeGreaterThan(lastId)
  again.close()
})

test('a repeated write gets the first answer and changes nothing more', async () => {
  const file = join(folder, 'repeated.db')
  const log = jest.spyOn(console, 'error').mockImplementation()
  let now = Date.now()
  let backend = open({ file, now: () => now })
  const post = (login: typeof family | typeof otherFamily | undefined, text: string, key = 'k1') =>
    clientOf(backend, login)('POST', '/api/v1/notes', {
      body: { text },
      headers: { 'idempotency-key': key },
    })

  const [first, meanwhile] = await Promise.all([post(family, 'a'), post(family, 'a')])
  expect(first.status).toBe(200)
  expect(meanwhile).toEqual(first)
  expect(await post(family, 'a')).toEqual(first)
  expect(texts(backend)).toEqual(['a'])

  expect(await post(family, 'b')).toMatchObject({ status: 409, body: { code: expect.any(String) } })
  expect((await post(otherFamily, 'a')).body.id).not.toBe(first.body.id)
  expect((await post(undefined, 'a')).body.id).not.toBe(first.body.id)
  expect(texts(backend)).toEqual(['a', 'a', 'a'])

  // A refusal is an answer too; a crash is not, so its repeat tries again.
  expect(await post(family, 'refuse', 'k2')).toEqual(await post(family, 'refuse', 'k2'))
  // It has done nothing: what is corrected after it is done, once.
  const corrected = await post(family, 'c', 'k2')
  expect([corrected.status, await post(family, 'c', 'k2')]).toEqual([200, corrected])
  log.mockClear()
  await post(family, 'crash', 'k3')
  await post(family, 'crash', 'k3')
  expect(log).toHaveBeenCalledTimes(2)

  backend.close()
  backend = open({ file, now: () => now })
  expect(await post(family, 'a')).toEqual(first)
  now += 24 * 3_600_000
  expect((await post(family, 'a')).body.id).not.toBe(first.body.id)
  backend.close()
})

test('a record is its owner’s alone', async () => {
  const backend = open()
  const { body: note } = await clientOf(backend, family)('POST', '/api/v1/notes', {
    body: { text: 'mine' },
  })
  const caregiver = { role: 'caregiver', phone: '13800000101' } as const
  const statuses = [family, otherFamily, caregiver, undefined].map(
    async (login) => (await clientOf(backend, login)('GET', `/api/v1/notes/${note.id}`)).status,
  )
  expect(await Promise.all(statuses)).toEqual([200, 404, 403, 401])
  expect((await clientOf(backend, family)('GET', '/api/v1/notes/999')).status).toBe(404)
})

test('planned faults: a page instead of an answer, a late one, and a lost one', async () => {
  const backend = open()
  const ask = clientOf(backend, family)
  const post = (text: string) => ask('POST', '/api/v1/notes', { body: { text } })
  const path = '/api/v1/notes'

  backend.levers.planFault({ path: '/api/*', status: 502, body: '<html>', times: 2 })
  const page = await backend.fetch(new Request(`http://localhost${path}/1`))
  expect([page.status, await page.text()]).toEqual([502, '<html>'])
  backend.levers.clearFaults()

  backend.levers.planFault({ path, lost: 'request' })
  await expect(post('never arrived')).rejects.toThrow(TypeError)
  backend.levers.planFault({ path, lost: 'answer', method: 'POST' })
  await expect(post('saved all the same')).rejects.toThrow(TypeError)
  expect(texts(backend)).toEqual(['saved all the same'])

  backend.levers.planFault({ path, delay: 60_000 })
  const signal = AbortSignal.timeout(20)
  const late = new Request(`http://localhost${path}`, { method: 'POST', signal })
  await expect(backend.fetch(late)).rejects.toMatchObject({ name: 'TimeoutError' })
})

test('areas need not know of each other’s paths', async () => {
  const answering = (name: string, path: string): Area => ({
    name,
    routes: (api) => api.get(path, 'public', () => name),
  })
  const latest = answering('latest', '/api/v1/notes/latest')
  const { body } = await clientOf(createPlatform([notebook, latest], {}))(
    'GET',
    '/api/v1/notes/latest',
  )
  expect(body).toBe('latest')
  const twin = answering('twin', '/api/v1/notes/:no')
  expect(() => createPlatform([notebook, twin], {})).toThrow('declared twice')
})

test('what time has done comes before the handler, and stays when that refuses', async () => {
  const backend = createPlatform([login, notebook], {}, {}, (db) => {
    db(notes).insert({ text: `passed ${db(notes).count() + 1}` })
  })
  const ask = clientOf(backend, family)
  const refused = await ask('POST', '/api/v1/notes', { body: { text: 'refuse' } })
  const stranger = await clientOf(backend)('GET', '/api/v1/notes/1')
  expect([refused.status, stranger.status]).toEqual([400, 401])
  expect((await ask('POST', '/api/v1/notes', { body: { text: 'last' } })).body.id).toBe(5)
  // The first has passed before the store was opened.
  const passed = ['passed 1', 'passed 2', 'passed 3', 'passed 4']
  expect(texts(backend)).toEqual([...passed, 'last'])
})
