import { arriveAt, pressText } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'
import { packParams } from '@/core/router/payload'
import { PAY_RESULT_PARAMS, readPayResult } from './pay-result'

test.each([
  [
    { orderId: 6, method: 'wx', amount: 1234.5, payMock: '1' },
    {
      amount: '¥1,234.50',
      orderNo: '6',
      channel: '微信支付（模拟）',
      isMockPaid: true,
      paidAt: '—',
    },
  ],
  [
    { status: 'fail', orderType: 'mall', method: 'wechat', payMock: true, paidAt: '昨天 12' },
    { title: '支付未完成', channel: '在线支付（模拟）', isMockPaid: false, paidAt: '昨天 12' },
  ],
  [
    { amount: 'x', orderNo: ['a', 'b'], method: 'constructor', payMock: 'yes', paidAt: {} },
    { title: '支付成功', amount: '¥0.00', orderNo: '—', channel: '在线支付', isMockPaid: false },
  ],
])('%j', (params, shown) => {
  const given: Record<string, unknown> = params
  const checked = Object.entries(PAY_RESULT_PARAMS).map(([name, check]) => [
    name,
    check(given[name]),
  ])
  expect(readPayResult(Object.fromEntries(checked))).toMatchObject(shown)
})

test('a time is shown as the clocks in China have it', () => {
  expect(readPayResult({ paidAt: '2026-05-01T01:05:07.000Z' }).paidAt).toBe('2026-05-01 09:05:07')
})

const open = (params: object, login = { role: 'family', phone: '13800000001' } as const) =>
  renderApp(`/family/pay-result?__safeRouterPayload__=${packParams(params)}`, {
    login,
    before: ({ levers }) =>
      levers.planFault({ path: '/api/v1/family/me', status: 200, body: '{"id_verified":false}' }),
  })

test('after a service the family is asked to verify itself', async () => {
  await open({ orderId: 6, status: 'success', orderType: 'service' })
  await pressText('完成实名认证可优先派单并享受服务保障')
  await arriveAt('/family/verify')
})

test('a failed payment in the mall leads back to its orders', async () => {
  await open({ status: 'fail', orderType: 'mall' })
  await pressText('重新支付')
  await arriveAt('/family/mall-orders')
  expect(screen.queryByText(/实名认证/)).toBeNull()
})
