import { createBackend } from '../backend'
import { clientOf } from '../client'
import { catalogItems } from './items'

const SITE = '/api/v1/catalog/site-config?cityId=1'

test('open homes read again after each write that changes what they show, and after no other', async () => {
  const backend = createBackend()
  const family = clientOf(backend, { role: 'family', phone: '13800000001' })
  const versionNow = async () => (await family('GET', SITE)).body.version
  const bath = backend.transact((db) => db(catalogItems).find({ name: '上门助浴' })!.id)
  const pack = { name: '助浴包', price: 150, itemIds: [bath], cityIds: [1] }
  const medicalOff = { key: 'medical_service_enabled', value: false }

  for (const [username, method, path, body] of [
    ['hq', 'POST', 'catalog/packages', pack],
    ['hq', 'DELETE', 'ads/1', {}],
    ['hq', 'PUT', 'hk/providers/1', { status: 'suspended' }],
    ['hq', 'PUT', 'configs', medicalOff],
    ['chengdu', 'PUT', `city-services/${bath}`, { enabled: false }],
  ] as const) {
    const before = await versionNow()
    const { status } = await clientOf(backend, { username })(method, `/api/v1/admin/${path}`, {
      body,
    })
    expect([path, status, (await versionNow()) > before]).toEqual([path, 200, true])
  }

  const before = await versionNow()
  expect((await family('POST', '/api/v1/articles/3/favorite')).status).toBe(200)
  expect(await versionNow()).toBe(before)
})
