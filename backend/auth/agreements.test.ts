import { createBackend } from '../backend'
import { clientOf } from '../client'
import { accounts } from '../core/auth'
import { DAY } from '../core/clock'
import { register } from './log-in'

const SIGN = '/api/v1/agreements/sign'
const DESK = '/api/v1/admin/agreements'

test('each role has agreements to sign, and signs a version once', async () => {
  const backend = createBackend()
  const guest = clientOf(backend)
  const names = async (role: string) =>
    (await guest('GET', `/api/v1/agreements/login-list?role=${role}`)).body.list.map(
      ({ name }: { name: string }) => name,
    )
  expect(await names('family')).toEqual(['用户服务协议', '个人信息保护政策'])
  expect(await names('caregiver')).toEqual(['用户服务协议', '个人信息保护政策', '护理员服务协议'])

  const caregiver = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  const family = clientOf(backend, { role: 'family', phone: '13800000001' })
  const effective = async () => (await caregiver('GET', '/api/v1/agreements/effective')).body.list
  const [shared, , own] = await effective()
  const sign = (ask: typeof family, { agreementId, versionId }: typeof own) =>
    ask('POST', SIGN, { body: { agreementId, versionId } })

  expect((await sign(caregiver, own)).status).toBe(200)
  expect((await sign(caregiver, own)).status).toBe(200)
  expect((await sign(family, own)).status).toBe(404)
  expect((await sign(caregiver, { ...own, versionId: shared.versionId })).status).toBe(404)
  expect((await effective()).map(({ signedAt }: typeof own) => Boolean(signedAt))).toEqual([
    false,
    false,
    true,
  ])
  const signed = '/api/v1/agreements/signed'
  expect((await caregiver('GET', signed)).body.list).toMatchObject([
    { name: '护理员服务协议', versionNo: '1.0', signedAt: expect.any(String) },
  ])
  expect((await family('GET', signed)).body.list).toEqual([])
})

test('signed is what was shown, also when a newer version is in force, and a rollback’s note is not for families', async () => {
  const backend = createBackend()
  const family = clientOf(backend, { role: 'family', phone: '13800000001' })
  const hq = clientOf(backend, { username: 'hq' })
  const listed = async () =>
    (await family('GET', '/api/v1/agreements/login-list?role=family')).body.list[0]
  const sign = (versionId: number) => family('POST', SIGN, { body: { agreementId: 1, versionId } })

  const { version } = (
    await hq('POST', `${DESK}/1/rollback/1`, { body: { summary: '回滚至 1.0' } })
  ).body
  expect((await sign(version.id)).status).toBe(404)
  await hq('POST', `${DESK}/1/versions/${version.id}/publish`, {
    body: { summary: version.summary },
  })
  expect((await sign(1)).status).toBe(200)
  expect(await listed()).toMatchObject({ versionId: version.id, summary: '' })
  expect((await sign(version.id)).status).toBe(200)
})

test('a signature keeps its signer’s name and number, and is found by those of then and of today', async () => {
  const clock = { now: Date.parse('2026-05-01T09:30:00+08:00') }
  const backend = createBackend({ now: () => clock.now })
  const family = clientOf(backend, { role: 'family', phone: '13800000002' })
  const found = async (words: string) => {
    const path = `${DESK}/signatures?q=${encodeURIComponent(words)}`
    const { list } = (await clientOf(backend, { username: 'hq' })('GET', path)).body
    return list.map((one: Record<string, string>) => `${one.account_name} ${one.agreement_name}`)
  }
  const signed = ['周建国 用户服务协议']
  await family('POST', SIGN, { body: { agreementId: 1, versionId: 1 } })
  backend.transact((db) => {
    const { id, profile } = db(accounts).find({ role: 'family', phone: '13800000002' })!
    db(accounts).update(id, { phone: '13912345678', profile: { ...profile, realName: '王大明' } })
  })
  for (const words of ['周建国', '13800000002', '王大明', '13912345678']) {
    expect([words, await found(words)]).toEqual([words, signed])
  }

  const body = { confirm: '确认注销' }
  expect((await family('POST', '/api/v1/family/account/deactivate', { body })).status).toBe(200)
  clock.now += 8 * DAY
  expect(await found('王大明')).toEqual([])
  expect(await found('13800000002')).toEqual(signed)
})

test('who has signed with the first login is named once the account has a name', async () => {
  const backend = createBackend()
  const who = { role: 'family', phone: '13911112222' } as const
  const { id } = backend.transact((db) => register(db, { ...who, createdAt: 0 }))
  await clientOf(backend, who)('POST', SIGN, { body: { agreementId: 1, versionId: 1 } })
  const signer = async () =>
    (await clientOf(backend, { username: 'hq' })('GET', `${DESK}/signatures`)).body.list[0]
  expect(await signer()).toMatchObject({ account_id: id, account_name: '139****2222' })
  backend.transact((db) => db(accounts).update(id, { profile: { realName: '陈小美' } }))
  expect(await signer()).toMatchObject({ account_id: id, account_name: '陈小美' })
})
