import { createOrderWorld } from '../orders/order-test-world'

test('the last coupon is claimed once, and nobody gets more than the limit', async () => {
  const { backend, ask, other } = createOrderWorld()
  const claimable = '/api/v1/family/coupon-templates/claimable'
  const [template] = (await ask('GET', claimable)).body
  const { id: templateId, perUserLimit, receivedQty } = template
  const changes = { totalQty: receivedQty + 1 }
  backend.levers.changeRecord({ name: 'coupon_templates', id: templateId, changes })
  const count = async () => (await ask('GET', '/api/v1/family/me')).body.couponCount
  const before = await count()
  const claim = (who: typeof ask) =>
    who('POST', '/api/v1/family/coupons/claim', { body: { templateId } })
  const answers = await Promise.all([claim(ask), claim(other)])
  expect(answers.map(({ status }) => status)).toEqual([200, 409])
  expect(answers[1]!.body.error).toBe('该优惠券已领完')
  expect(await count()).toBe(before + 1)

  backend.levers.changeRecord({
    name: 'coupon_templates',
    id: templateId,
    changes: { totalQty: 0 },
  })
  const more = []
  for (let at = 0; at <= perUserLimit; at++) more.push((await claim(other)).status)
  expect(more).toEqual([...Array(perUserLimit).fill(200), 409])
  expect((await other('GET', claimable)).body).not.toContainEqual(
    expect.objectContaining({ id: templateId }),
  )
})

test('pay methods are kept masked, with one default; invoice headers need what they need', async () => {
  const { backend, ask, other } = createOrderWorld()
  const path = '/api/v1/family/pay-methods'
  const add = async (body: object) => (await other('POST', path, { body })).body.id
  const card = await add({
    type: 'bank_card',
    label: '工资卡',
    accountNo: '6222020200112233',
    bankName: '工商银行',
  })
  const wechat = await add({
    type: 'wechat',
    label: '我的微信',
    accountNo: 'lao_zhou',
    isDefault: true,
  })
  expect((await other('GET', path)).body).toMatchObject([
    { id: card, account_no: '************2233', is_default: false },
    { id: wechat, account_no: '******ou', is_default: true },
  ])
  expect(JSON.stringify(backend.levers.records('pay_methods'))).not.toContain('6222')
  expect((await ask('DELETE', `${path}/${card}`)).status).toBe(404)
  await other('DELETE', `${path}/${wechat}`)
  expect((await other('GET', path)).body).toMatchObject([{ id: card, is_default: true }])

  const invoices = '/api/v1/family/invoices'
  const company = { type: 'company', title: '锦江养老服务部', taxNo: ' ' }
  expect((await other('POST', invoices, { body: company })).status).toBe(400)
  const { id } = (await other('POST', invoices, { body: { ...company, type: 'personal' } })).body
  expect((await other('GET', invoices)).body).toEqual([
    { id, type: 'personal', title: '锦江养老服务部', tax_no: '' },
  ])
  expect((await ask('DELETE', `${invoices}/${id}`)).status).toBe(404)
})

test('a complaint keeps its pictures for its family and is filed once', async () => {
  const { ask, other, act, wait } = createOrderWorld()
  const complaint = { type: 'late_early', content: '😀'.repeat(10), contactPhone: '', images: [] }
  expect((await act(1, 'complaint', { ...complaint, content: '迟到了' })).status).toBe(400)
  await act(1, 'complaint', complaint)
  await act(1, 'complaint', complaint)
  wait(49 * 3600)
  const path = '/api/v1/family/complaints'
  expect((await ask('GET', path)).body.complaints).toMatchObject([
    { status: 'submitted', caregiverName: '王秀兰', overdue: true },
  ])
  expect((await other('GET', path)).body).toEqual({ complaints: [] })
})
