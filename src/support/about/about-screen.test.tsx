import { failRead, press, retry, see } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { setStringAsync } from 'expo-clipboard'
import { screen } from 'expo-router/testing-library'
import { Linking } from 'react-native'
import { inChina } from '@/core/format/china-time'

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }))

const PHONES = '/api/v1/support/phones'

test('a guest reads the agreements, and dials or copies a hotline as digits', async () => {
  const dial = jest.spyOn(Linking, 'openURL').mockResolvedValue(true)
  await renderApp('/about', { before: (backend) => failRead(backend, '/api/v1/meta/brand') })
  await retry()
  await see('© 2025-2026 晴禾乐居养老服务有限公司 版权所有')
  await press(/^拨打.*400-000-0000/)
  expect(dial).toHaveBeenCalledWith('tel:4000000000')
  await press('复制 400-000-0000')
  await see('号码已复制')
  expect(setStringAsync).toHaveBeenCalledWith('4000000000')
  expect(screen.queryByText('本城市客服')).toBeNull()
  await press('用户服务协议')
  await see('版本 v1.0')
})

test.each([
  [{ rows: [{ phone: ' 95001 ' }, { phone: ' ' }] }, '平台总部客服', '95001'],
  [['95002'].map((phone) => ({ phone })), '平台总部客服', '95002'],
  [{ city: [], hq: null }, '总部客服热线', '400-000-0000'],
])('the hotlines %j stand under %s', async (body, title, phone) => {
  await renderApp('/about', {
    before: ({ levers }) => levers.planFault({ path: PHONES, status: 200, body }),
  })
  await screen.findByRole('heading', { name: title })
  await see(phone)
  expect(screen.getAllByRole('button', { name: /^拨打/ })).toHaveLength(1)
})

test('hotlines that cannot be read say so, on a page without settings', async () => {
  await renderApp('/about', {
    before(backend) {
      failRead(backend, PHONES)
      const path = '/api/v1/catalog/site-config'
      backend.levers.planFault({ path, status: 200, body: {}, times: 99 })
    },
  })
  await see(`© ${inChina().year()} 晴禾乐居养老服务有限公司 版权所有`)
  await press('客服电话加载失败，点击重试')
  await see('平台总部客服')
})
