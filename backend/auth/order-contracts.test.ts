import { clientOf } from '../client'
import { createOrderWorld } from '../orders/order-test-world'

const DESK = '/api/v1/admin/agreements'

test('what the workbench publishes is signed with the next order, and the old text stays', async () => {
  const { backend, ask } = createOrderWorld()
  const hq = clientOf(backend, { username: 'hq' })
  const listed = async () =>
    (await hq('GET', DESK)).body.list.find(({ key }: { key: string }) => key === 'order-service')
  const { id, currentVersionId, signCount } = await listed()
  expect(signCount).toBeGreaterThan(0)

  const draft = { content: '新的合同', changeType: 'major', summary: '' }
  const { version } = (await hq('POST', `${DESK}/${id}/versions`, { body: draft })).body
  expect((await hq('POST', `${DESK}/${id}/versions/${version.id}/publish`)).status).toBe(200)
  const shown = (await ask('GET', '/api/v1/catalog/agreements')).body
  expect(shown).toMatchObject({ agreementVersion: '2.0', serviceContent: '新的合同' })

  const pack = (await ask('GET', '/api/v1/catalog/packages?cityId=1')).body.list[0]
  const body = {
    packageId: pack.id,
    elderId: 1,
    addressId: 1,
    firstDate: '2026-05-09',
    firstTime: '09:00',
    agreedAgreement: true,
    elderCondition: '高血压，行动较慢，需要搀扶',
  }
  const order = async (service: string) => {
    const seen = { ...body, shownAgreements: { service } }
    return (await ask('POST', '/api/v1/orders/package', { body: seen })).body
  }
  expect(await order('1.2')).toMatchObject({
    code: 'AGREEMENT_CHANGED',
    message: '《居家养老服务电子协议》已更新，请重新阅读并勾选后提交',
  })
  const { id: placed } = await order('2.0')
  // A signature that names no version signs what is in force; here it is the same wish.
  expect((await ask('POST', '/api/v1/orders/package', { body })).body.id).toBe(placed)
  const { list } = (await ask('GET', '/api/v1/orders?status=all')).body
  const versions = list.map((one: { agreement_version: string }) => one.agreement_version)
  expect([versions[0], versions[1]]).toEqual(['2.0', '1.2'])
  const text = async (versionNo: string) =>
    (await ask('GET', `/api/v1/agreements/order-service/versions/${versionNo}`)).body.content
  expect([await text('2.0'), await text('1.2')]).toEqual([
    '新的合同',
    expect.stringMatching(/^本协议由/),
  ])

  expect((await hq('POST', `${DESK}/${id}/versions/${version.id}/archive`)).status).toBe(409)
  expect((await hq('POST', `${DESK}/${id}/versions/${currentVersionId}/archive`)).status).toBe(200)
  // The archive lists what came with orders by their orders.
  expect((await ask('GET', '/api/v1/agreements/signed')).body.list).toEqual([])
})
