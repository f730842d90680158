import assert from 'node:assert/strict'
import type { Page, Route } from 'playwright-core'
import type { CatalogItem } from '@/family/catalog/catalog-item'
import { journey } from './journey'
import { passCaptcha } from './pass-captcha'

const PHONE = '13900000002'

const tap = (page: Page, name: string | RegExp, role: 'button' | 'checkbox' | 'radio' = 'button') =>
  page.getByRole(role, { name }).first().click()

journey('a new family books its first visit', async ({ open, urls, backend, expectFault }) => {
  const page = await open(`${urls.family}/family-login`)
  const phone = page.context()
  await phone.grantPermissions(['geolocation'])
  await phone.setGeolocation({ latitude: 30.6541, longitude: 104.0812, accuracy: 20 })

  await page.getByPlaceholder('请输入手机号').fill(PHONE)
  await tap(page, '获取验证码')
  await passCaptcha(page, backend)
  await page.getByText('验证码已发送，请注意查收短信').waitFor()
  const [sms] = backend.levers.smsOutbox()
  await page.getByPlaceholder('请输入验证码').fill(/\d{6}/.exec(sms?.text ?? '')![0])
  await tap(page, '提交验证码登录')
  await page.waitForURL(`${urls.family}/`)

  await tap(page, /^居家生活照料/)
  await tap(page, /^喂食喂水/, 'checkbox')
  await tap(page, /^口腔清洁/, 'checkbox')
  await page.getByText('已选 2 项').waitFor()
  await tap(page, '去结算')

  await page.getByText('暂无档案，点击建立老人健康档案').click()
  await tap(page, '+ 建档')
  await page.getByLabel('用户姓名，必填').fill('周玉珍')
  await page.getByLabel('身份证号，必填').fill('330106194803124528')
  assert.ok(await page.getByRole('radio', { name: '女', exact: true }).isChecked())
  // What is missing still is opened.
  await tap(page, '保存')
  await tap(page, '确定')
  await tap(page, '高血压', 'checkbox')
  await tap(page, '自理', 'radio')
  await tap(page, '独立行走', 'radio')
  await tap(page, '保存')
  await page.getByText('330***********4528').waitFor()
  await tap(page, '返回')

  await page.getByText('暂无地址，点击添加（需绑定服务片区）').click()
  await tap(page, '+ 添加')
  await page.getByText('已自动匹配服务片区：春熙路片区').waitFor()
  await page.getByLabel('联系人').fill('周女士')
  await page.getByLabel('联系电话').fill(PHONE)
  await page.getByLabel('详细地址').fill('锦华苑5号楼101')
  await tap(page, '保存')
  await page.getByText('✓ 当前服务地址').waitFor()
  await tap(page, '返回')

  const total = (text: string) => page.locator('[aria-live=polite]', { hasText: text }).waitFor()
  await total('¥63')
  await page.getByText('已阅读并同意').click()
  const ordersBefore = backend.levers.records('service_orders').length

  // The price rises at the last moment: nothing is ordered at the old one.
  const raisePrice = (route: Route) => {
    const items = backend.levers.records('catalog_items') as unknown as CatalogItem[]
    const { id } = items.find(({ name }) => name === '喂食喂水')!
    backend.levers.changeRecord({ name: 'catalog_items', id, changes: { price: 45 } })
    return route.continue()
  }
  await page.route('**/api/v1/orders', raisePrice, { times: 1 })
  expectFault(/409/)
  await tap(page, '提交并预付')
  await page.getByText('价格已更新').waitFor()
  await tap(page, 'OK')
  await total('¥73')

  // The order is saved, its answer is lost, and the family tries again: it is one order.
  const loseAnswer = async (route: Route) => {
    await route.fetch()
    await route.abort()
  }
  await page.route('**/api/v1/orders', loseAnswer, { times: 1 })
  expectFault(/ERR_/)
  await tap(page, '提交并预付')
  await page.getByText('网络异常，请重试').waitFor()
  await tap(page, 'OK')
  await tap(page, '提交并预付')
  await page.getByText('下单成功').waitFor()
  const orders = backend.levers.records('service_orders')
  assert.equal(orders.filter(({ id }) => id > ordersBefore).length, 1)

  await tap(page, '去支付')
  await page.waitForURL(/\/family\/order-pay/)
})
