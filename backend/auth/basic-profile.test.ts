import { createBackend } from '../backend'
import { clientOf } from '../client'

test('people name themselves, and show pictures of their own only', async () => {
  const backend = createBackend()
  const family = clientOf(backend, { role: 'family', phone: '13800000001' })
  const other = clientOf(backend, { role: 'family', phone: '13800000002' })
  const save = (body: object) => family('PUT', '/api/v1/family/basic-profile', { body })

  const form = new FormData()
  form.append('file', new File(['x'], 'me.png', { type: 'image/png' }))
  const { token } = backend.levers.signIn({ role: 'family', phone: '13800000002' })
  const uploaded = await backend.fetch(
    new Request('http://localhost/api/v1/upload', {
      method: 'POST',
      headers: { authorization: `Bearer ${token}` },
      body: form,
    }),
  )
  const { key: avatarKey } = await uploaded.json()

  expect((await save({ nickname: ' 小雯 ' })).body.nickname).toBe('小雯')
  expect((await save({ nickname: '长'.repeat(31) })).status).toBe(400)
  expect((await save({ avatarKey })).status).toBe(404)
  expect((await family('GET', '/api/v1/family/me')).body).toMatchObject({
    nickname: '小雯',
    phone: '13800000001',
    id_verified: true,
  })
  const own = await other('PUT', '/api/v1/family/basic-profile', { body: { avatarKey } })
  expect((await backend.fetch(new Request(own.body.avatarUrl))).status).toBe(200)
})
