import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createBackend } from '../backend'
import { clientOf } from '../client'

const PATH = '/api/v1/admin/config/location'
const ON = { enabled: true, poiEnabled: true }

test('the lookups obey the settings and the provider; opened cities need neither', async () => {
  const backend = createBackend()
  const hq = clientOf(backend, { username: 'hq' })
  const guest = clientOf(backend)
  const search = async () => (await guest('GET', '/api/v1/location/poi?keyword=x')).body.code
  const sources = () =>
    Promise.all(
      ['lat=30.6566&lng=104.0787', 'lat=31.466&lng=104.744'].map(
        async (at) => (await guest('GET', `/api/v1/location/current-city?${at}`)).body.source,
      ),
    )
  expect([await search(), await sources()]).toEqual([undefined, ['gps', 'gps']])

  backend.levers.failConnection({ service: 'places', status: 'quota_exhausted' })
  backend.levers.failConnection({ service: 'geocoding', status: 'auth_failed' })
  expect(await search()).toBe('POI_QUOTA_EXCEEDED')
  expect((await hq('POST', `${PATH}/test`)).body).toMatchObject({
    conclusion: 'key_invalid',
    poiConclusion: 'exhausted',
  })
  backend.levers.failConnection({ service: 'geocoding' })
  await hq('PUT', PATH, { body: { ...ON, key: 'a-better-key' } })
  expect((await hq('GET', PATH)).body).toMatchObject({ quotaStatus: 'normal' })

  for (const body of [
    { enabled: false, poiEnabled: false },
    { ...ON, key: '' },
  ]) {
    await hq('PUT', PATH, { body })
    expect([await search(), await sources()]).toEqual(['POI_NOT_CONFIGURED', ['gps', 'ip']])
  }
  expect((await hq('GET', PATH)).body).toMatchObject({ key: '', quotaStatus: 'unconfigured' })
})

test('no answer, log or file holds the key', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'location-'))
  const backend = createBackend({ dataDir })
  const hq = clientOf(backend, { username: 'hq' })
  const key = 'ABCDE-FGHIJ-KLMNO-1234'
  const answers = [
    await hq('PUT', PATH, { body: { ...ON, key }, headers: { 'idempotency-key': 'one' } }),
    await hq('POST', `${PATH}/test`),
    await hq('GET', PATH),
  ]
  backend.close()
  const file = readFileSync(join(dataDir, 'backend.db'), 'latin1')
  rmSync(dataDir, { recursive: true })
  expect(answers[2]?.body.key).toBe('****1234')
  expect([JSON.stringify(answers).includes(key), file.includes(key)]).toEqual([false, false])
})
