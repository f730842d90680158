import { arriveAt, pressText } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen, waitFor } from '@testing-library/react-native'

const login = { role: 'family', phone: '13800000001' } as const
const ME = '/api/v1/family/me'

test.each([
  ['/family/order-center', '登录后可查看服务订单、商城订单与发票'],
  ['/family/benefits', '登录后可查看优惠券、会员订阅与视频课堂'],
])('a guest of %s is asked to log in', async (path, text) => {
  await renderApp(path)
  await screen.findByText(text)
})

test('the order centre tells how many reviews are missing', async () => {
  await renderApp('/family/order-center', { login })
  await screen.findByRole('button', { name: '服务评价，已完成服务可评价，1' })
  await pressText('服务记录')
  await arriveAt('/orders')
})

test.each([
  ['the coupons', 200, { couponCount: 3 }, '3 张可用'],
  ['none', 200, {}, '0 张可用'],
])('the benefits count %s', async (_, status, body, text) => {
  await renderApp('/family/benefits', {
    login,
    before: ({ levers }) => levers.planFault({ path: ME, status, body, delay: 50, times: 9 }),
  })
  await screen.findByText('加载中…')
  await screen.findByText(text)
})

test('benefits that cannot be counted say nothing', async () => {
  await renderApp('/family/benefits', {
    login,
    before: ({ levers }) => levers.planFault({ path: ME, status: 502, times: 9 }),
  })
  await screen.findByText('加载中…')
  await waitFor(() => expect(screen.queryByText('加载中…')).toBeNull())
  await pressText('优惠券')
  await arriveAt('/family/coupons')
})
