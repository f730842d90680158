import { clientOf } from '../../client'
import { createOrderWorld, UNPAID } from '../../orders/order-test-world'
import { payments } from '../payment-record'
import { collectionAccounts } from './account-record'

const PATH = '/api/v1/admin/payment-accounts'
const DEFAULT = 1
const WECOM = 2
const ALIPAY = 3
const DISABLED = 4
const OLDER = 5
const CHONGQING = 6
const ID_CARD = '51019919880101302X'
const CORPORATE = {
  type: 'corporate',
  label: '新户',
  companyName: '晴禾',
  creditCode: '91510104MA6C8QH21X',
  bankName: '工商银行',
  accountNo: '440220800910001',
  bankLinkNo: '102651020806',
  legalPersonName: '何静',
  legalPersonIdCard: ID_CARD,
}

function createWorld() {
  const world = createOrderWorld()
  const { backend, wait } = world
  const as = (username: string) => {
    const ask = clientOf(backend, { username })
    async function upload(type = 'image/svg+xml'): Promise<string> {
      const body = new FormData()
      body.append('file', new File(['<svg/>'], 'file', { type }))
      const headers = { authorization: `Bearer ${backend.levers.signIn({ username }).token}` }
      const request = new Request('http://localhost/api/v1/upload', {
        method: 'POST',
        headers,
        body,
      })
      return (await (await backend.fetch(request)).json()).key
    }
    async function proof() {
      wait(61)
      const smsCode: string = (await ask('POST', `${PATH}/send-code`)).body.devCode
      return { smsCode, signatureKey: await upload() }
    }
    return {
      ask,
      upload,
      proof,
      get: async (path = '') => (await ask('GET', PATH + path)).body,
      post: (path: string, body?: object) => ask('POST', PATH + path, { body }),
      put: (id: number, body: object, headers = {}) =>
        ask('PUT', `${PATH}/${id}`, { body, headers }),
    }
  }
  return { ...world, as, hq: as('hq') }
}

afterEach(() => jest.restoreAllMocks())

test('a refusal of a detail or a signature names it, and leaves the code for the next try', async () => {
  const { backend, hq, as } = createWorld()
  const proof = await hq.proof()
  const refused: [object, string][] = [
    [{ creditCode: '91510104ma6c8qh21x' }, '统一社会信用代码格式不正确'],
    [{ accountNo: '44022080091000' }, '对公账号格式不正确'],
    [{ bankLinkNo: '1026' }, '联行号格式不正确'],
    [{ legalPersonIdCard: '5101991988' }, '法人身份证号格式不正确'],
    [{ bankName: ' ' }, '请填写开户行全称'],
    [{ type: 'wecom' }, '微信支付商户号格式不正确'],
    [{ type: 'alipay' }, '企业支付宝账号格式不正确'],
    [{ type: 'bank' }, '收款方式无效'],
    [{ signatureKey: await hq.upload('image/png') }, '签名无效'],
    [{ signatureKey: await as('admin').upload() }, '签名无效'],
  ]
  for (const [changes, text] of refused) {
    const { body } = await hq.post('', { ...CORPORATE, ...proof, ...changes })
    expect(JSON.stringify(body)).toContain(text)
  }
  const { id } = (await hq.post('', { ...CORPORATE, ...proof })).body
  const evidence = await hq.get(`/${id}/confirmations`)
  expect(evidence).toMatchObject({
    confirmations: [{ action: 'create' }],
    versions: [{ version: 1 }],
  })
  const stored = backend.transact((db) => db(collectionAccounts).get(id))
  expect(JSON.stringify([evidence, stored])).not.toContain(ID_CARD)

  // Each of the two counts once.
  const { smsCode, signatureKey } = proof
  const disable = async (body: object) => (await hq.post(`/${id}/disable`, body)).status
  expect(await disable({ smsCode, signatureKey: await hq.upload() })).toBe(400)
  const next = await hq.proof()
  expect(await disable({ ...next, signatureKey })).toBe(400)
  expect(await disable(next)).toBe(200)
})

test('five wrong codes spend the right one, which production does not tell', async () => {
  const { hq, wait } = createWorld()
  const proof = await hq.proof()
  for (const smsCode of [...'abcde', proof.smsCode]) {
    expect((await hq.post(`/${DISABLED}/enable`, { ...proof, smsCode })).status).toBe(400)
  }
  wait(61)
  jest.replaceProperty(process, 'env', { ...process.env, BACKEND_ENV: 'prod' })
  expect((await hq.post('/send-code')).body.devCode).toBeUndefined()
})

test('an edit replaces the details, keeps the picture, and is a version of what changed', async () => {
  const { hq } = createWorld()
  const wecom = {
    type: 'wecom',
    label: '微信',
    accountNo: '1688009999',
    companyName: '晴禾',
    legalPersonName: '何静',
  }
  await hq.put(WECOM, { ...wecom, photoKey: await hq.upload('image/png'), ...(await hq.proof()) })
  await hq.put(WECOM, { ...wecom, label: '微信二', ...(await hq.proof()) })
  const { version } = (await hq.get()).rows[0]
  await hq.put(DEFAULT, { ...CORPORATE, bankLinkNo: undefined, ...(await hq.proof()) })
  const overTheirs = await hq.put(DEFAULT, CORPORATE, { 'if-match': version })
  expect(overTheirs).toMatchObject({ status: 409, body: { code: 'OUTDATED' } })
  const [corporate, edited] = (await hq.get()).rows
  expect(corporate).not.toHaveProperty('bank_link_no')
  expect(edited.photo_url).toContain('/storage/upload/')
  expect((await hq.get(`/${WECOM}/confirmations`)).versions[0]).toMatchObject({
    version: 3,
    changed_fields: [{ label: '账户名称', from: '微信', to: '微信二' }],
  })
})

test('who sees and changes which account', async () => {
  const { hq, as } = createWorld()
  const finance = as('hq-finance')
  const chongqing = as('chongqing')
  expect((await hq.get()).rows[0]).toHaveProperty('legal_person_id_card')
  const { rows } = await finance.get()
  expect(rows).toHaveLength(6)
  expect(rows[0]).not.toHaveProperty('legal_person_id_card')
  expect((await finance.post('', CORPORATE)).status).toBe(403)

  const { id } = (await chongqing.post('', { ...CORPORATE, ...(await chongqing.proof()) })).body
  expect((await chongqing.get()).rows).toMatchObject([{ id: CHONGQING }, { id }])
  expect((await as('chengdu').get()).rows).toEqual([])
  const proof = await chongqing.proof()
  const hqProof = await hq.proof()
  const answers = [
    await chongqing.post(`/${ALIPAY}/disable`, proof),
    await as('chengdu').ask('GET', `${PATH}/${id}/confirmations`),
    await chongqing.post(`/${id}/set-default`, proof),
    await hq.post(`/${DEFAULT}/disable`, hqProof),
    await hq.post(`/${OLDER}/disable`, hqProof),
    await hq.post(`/${DISABLED}/set-default`, hqProof),
    // Headquarters' money would stand under it, and the city could not switch it off.
    await hq.post(`/${CHONGQING}/set-default`, hqProof),
  ]
  expect(answers.map(({ status }) => status)).toEqual([404, 404, 403, 409, 409, 409, 409])
})

test('money stands under the default account of its time, and a lost payment shows as a difference', async () => {
  const { backend, hq, play, read, wait } = createWorld()
  const reconcile = async (id: number) => (await hq.post(`/${id}/reconcile`)).body
  const before = await reconcile(DEFAULT)
  expect(before.diff).toBe(0)
  await hq.post(`/${ALIPAY}/set-default`, await hq.proof())
  expect(
    (await hq.get()).rows.filter(({ is_default }: { is_default: boolean }) => is_default),
  ).toMatchObject([{ id: ALIPAY }])

  wait(1)
  play(UNPAID, 'pay')
  const { order_no, total_amount } = await read(UNPAID)
  const body = { newAmount: total_amount - 5, reason: '少做一项' }
  await hq.ask('POST', `/api/v1/admin/orders/${UNPAID}/reprice`, { body })
  expect(await hq.get(`/${ALIPAY}/flows`)).toMatchObject([
    { order_no, direction: 'expense', amount: '5.00' },
    { order_no, direction: 'income', amount: total_amount.toFixed(2) },
  ])
  expect(await reconcile(ALIPAY)).toEqual({ income: total_amount, expense: 5, diff: 0 })
  expect(await reconcile(DEFAULT)).toEqual(before)

  backend.transact((db) => db(payments).remove(db(payments).last({ order_id: UNPAID })!.id))
  expect((await reconcile(ALIPAY)).diff).toBe(total_amount - 5)
})
