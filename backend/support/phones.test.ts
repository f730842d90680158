import { createBackend } from '../backend'
import { clientOf } from '../client'
import { accounts } from '../core/auth'
import { regions } from '../core/regions'

const PHONES = '/api/v1/admin/support-phones'
const one = [{ phone: '028-1', label: '' }]

test.each([
  ['hq', { scope: 'hq' }, 200],
  ['admin', { scope: 'hq' }, 403],
  ['chengdu', { scope: 'hq' }, 403],
  ['admin', { scope: 'city', cityId: 2 }, 200],
  ['chengdu', { scope: 'city', cityId: 2 }, 403],
  ['chengdu', { scope: 'city', cityId: null }, 200],
  ['chengdu-dispatch', { scope: 'city', cityId: 1 }, 403],
  ['hq', { scope: 'city', cityId: null }, 400],
  ['hq', { scope: 'city', cityId: 10 }, 404],
  ['hq', { scope: 'hq', phones: Array(11).fill(one[0]) }, 400],
  ['hq', { scope: 'hq', phones: [null] }, 400],
  ['hq', { scope: 'hq', phones: [{ phone: '客服 1', label: '' }] }, 400],
])('%s writes %j: %i', async (username, list, status) => {
  const ask = clientOf(createBackend(), { username })
  expect((await ask('PUT', PHONES, { body: { phones: one, ...list } })).status).toBe(status)
})

test('the matrix can take the phones away from a city', async () => {
  const backend = createBackend()
  backend.transact((db) => {
    const { id, permissions } = db(accounts).find({ username: 'chengdu' })!
    db(accounts).update(id, { permissions: { ...permissions, 'support.phone': false } })
  })
  const ask = clientOf(backend, { username: 'chengdu' })
  expect((await ask('PUT', PHONES, { body: { scope: 'city', phones: one } })).status).toBe(403)
})

test('a city is offered only itself, and headquarters the stopped cities too', async () => {
  const backend = createBackend()
  backend.transact((db) =>
    db(regions).update(db(regions).find({ cityId: 2 })!.id, { isEnabled: false }),
  )
  const options = async (username: string) =>
    (await clientOf(backend, { username })('GET', '/api/v1/admin/city-options')).body
  expect(await options('chengdu')).toMatchObject([{ cityId: 1, status: 'active' }])
  expect(await options('hq')).toContainEqual(
    expect.objectContaining({ cityId: 2, status: 'disabled' }),
  )
})
