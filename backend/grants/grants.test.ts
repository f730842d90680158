import { ITEM_CODES, isOn } from '@/console/accounts/matrix/matrix-rules'
import { SAMPLE_PASSWORD } from '../auth/sample-accounts'
import { createBackend } from '../backend'
import { clientOf } from '../client'

const ACCOUNTS = '/api/v1/admin/accounts'

const GRANT = {
  grantType: 'city',
  cityCode: '510700',
  phone: '13900001111',
  username: 'mianyang',
  password: ' secret12 ',
  name: '文绵',
  companyName: '绵阳安心养老',
  licenseNo: '91510700X',
  legalPersonName: '文法人',
  legalPersonIdCard: '51079919800101001x',
}

type Listed = { id: number; username: string }

function world() {
  const backend = createBackend()
  const ask = clientOf(backend, { username: 'hq' })
  const post = (path: string, body: object) => ask('POST', `${ACCOUNTS}/${path}`, { body })
  const lastCode = () => /\d{6}/.exec(backend.levers.smsOutbox().at(-1)!.text)![0]
  const listed = async (name: string) =>
    (await ask('GET', ACCOUNTS)).body.find(({ username }: Listed) => username === name)
  return {
    backend,
    ask,
    post,
    lastCode,
    listed,
    async grant(changes = {}) {
      await post('grant-sms', { phone: GRANT.phone })
      return post('direct-grant', { ...GRANT, code: lastCode(), ...changes })
    },
    logIn: (username: string, password: string) =>
      clientOf(backend)('POST', '/api/v1/auth/admin-login', { body: { username, password } }),
    review: async (name: string, body: object) =>
      post(`${(await listed(name)).id}/register-review`, body),
  }
}

test('a grant makes city, master and log entry, and keeps its secrets out of sight', async () => {
  const { backend, grant, logIn, listed, lastCode } = world()
  const { body } = await grant()
  expect(body).toMatchObject({ orgName: '绵阳市', regionName: '绵阳', username: 'mianyang' })
  const log = backend.levers.records('operation_log')
  expect(log.at(-1)).toMatchObject({ id: body.auditId, action: '直接授权城市' })
  expect(log).toHaveLength(2)
  expect(JSON.stringify(log)).not.toMatch(new RegExp(`secret12|510799|${lastCode()}`))
  expect((await listed('mianyang')).legal_person_id_card).toBe('510799********001X')
  expect((await logIn('mianyang', 'secret12')).body.profile).toMatchObject({
    name: '文绵',
    accountType: 'region_master',
    org: { id: body.orgId },
    permissionCodes: { 'pay.config.edit': true },
  })
})

test.each([
  ['a city that operates', { cityCode: '510100' }, 'CITY_TAKEN'],
  ['a municipality’s "县", which operates', { cityCode: '500200' }, 'CITY_TAKEN'],
  ['a province alone', { cityCode: '510000' }, 'BAD_REGION'],
  ['a password of blanks', { password: '  abc   ' }, 'BAD_FIELD'],
  ['the code of another phone', { phone: '13900002222' }, 'SMS_CODE_INVALID'],
])('a grant is refused for %s, and leaves nothing', async (_, changes, code) => {
  const { backend, grant } = world()
  const stored = () => ['orgs', 'regions', 'accounts', 'opened_cities'].map(backend.levers.records)
  const before = stored()
  expect((await grant(changes)).body.code).toBe(code)
  expect(stored()).toEqual(before)
})

test('a code opens what it was sent for, once', async () => {
  const { post, lastCode, ask } = world()
  const { phone } = GRANT
  await post('hq-phone-sms', { phone })
  const code = lastCode()
  expect((await post('direct-grant', { ...GRANT, code })).body.code).toBe('SMS_CODE_INVALID')
  expect((await post('hq-bind-phone', { phone, code })).status).toBe(200)
  expect((await post('hq-bind-phone', { phone, code })).status).toBe(400)
  expect((await ask('GET', `${ACCOUNTS}/hq-profile`)).body).toEqual({ phone })
  expect((await post('hq-phone-sms', { phone: '13800000202' })).body.code).toBe('PHONE_TAKEN')
})

test('a company keeps the phone that headquarters has corrected while it waited', async () => {
  const { ask, listed, review } = world()
  const correct = async (phone: string) => {
    const { id, name } = await listed('leshan_jujia')
    return ask('PUT', `${ACCOUNTS}/${id}`, { body: { name, phone } })
  }
  expect((await correct('13900000078')).status).toBe(200)
  expect((await review('leshan_jujia', { approve: true })).status).toBe(200)
  expect(await listed('leshan_jujia')).toMatchObject({ phone: '13900000078' })
})

test('an approval opens the company’s city, and a rejection tells why', async () => {
  const { backend, ask, review, logIn, listed } = world()
  expect((await logIn('leshan_jujia', SAMPLE_PASSWORD)).status).toBe(403)
  await review('leshan_jujia', { approve: true })
  // It can bind a bank account, whose change asks for a code.
  const company = clientOf(backend, { username: 'leshan_jujia' })
  const sent = await company('POST', '/api/v1/branch/payment-accounts/send-code')
  expect(sent.body).toMatchObject({ maskPhone: '138****0282' })
  expect((await logIn('leshan_jujia', SAMPLE_PASSWORD)).body.profile).toMatchObject({
    region: { city: '乐山市' },
    permissionCodes: { 'order.dispatch': true, 'finance.view': true },
  })
  // All functions are its own, also the merchant into which its families pay, whoever is its master.
  const { org_id: orgId } = await listed('leshan_jujia')
  const next = { username: 'leshan_next', password: SAMPLE_PASSWORD, phone: '13900000079' }
  await ask('POST', ACCOUNTS, { body: { ...next, role: 'city_manager', orgId } })
  for (const username of ['leshan_jujia', 'leshan_next']) {
    const shown = await listed(username)
    expect(ITEM_CODES.filter((code) => !isOn(shown, code))).toEqual([])
  }
  const merchant = { body: { enabled: true, config: { mchId: '1688001234' } } }
  expect(await company('PUT', '/api/v1/branch/pay-channels/wechat', merchant)).toMatchObject({
    status: 200,
  })
  expect((await review('leshan_jujia', { approve: false, reason: '晚了' })).status).toBe(409)

  expect((await review('deyang_kangyang', { approve: false, reason: ' ' })).status).toBe(400)
  await review('deyang_kangyang', { approve: false, reason: '执照模糊' })
  expect((await logIn('deyang_kangyang', SAMPLE_PASSWORD)).body.message).toMatch('执照模糊')
})

test.each([
  ['成都', /已有运营企业/],
  ['重庆', /先撤销/],
  ['月球', /无法识别/],
])('a company that files for %s cannot be approved', async (city, reason) => {
  const { backend, ask, review, listed } = world()
  // 重庆 is left without a master: its company's books are no other's.
  const place = { role: 'city_qc', orgId: 2 }
  await ask('PUT', `${ACCOUNTS}/${(await listed('chongqing')).id}`, { body: place })
  const { id } = await listed('deyang_kangyang')
  backend.levers.changeRecord({ name: 'branch_registrations', id, changes: { city } })
  expect((await review('deyang_kangyang', { approve: true })).body.message).toMatch(reason)
})

test('a city’s master, who holds the same codes, gets none of it', async () => {
  const ask = clientOf(createBackend(), { username: 'chengdu' })
  for (const route of [
    'POST accounts/grant-sms',
    'POST accounts/direct-grant',
    'POST accounts/1/register-review',
    'POST accounts/hq-bind-phone',
    'GET qualifications',
    'POST qualifications',
    'DELETE qualifications/1',
    'GET operation-logs',
  ]) {
    const [method = '', path] = route.split(' ')
    expect([route, (await ask(method, `/api/v1/branch/${path}`)).status]).toEqual([route, 403])
  }
  const { body } = await ask('GET', '/api/v1/branch/qualifications?optionsOnly=1')
  expect(body.workerTypeOptions).toContain('护士')
})
