import { accounts } from '@backend/core/auth'
import { listOf } from '@backend/core/permissions'
import { choose, failRead, gone, press, retry, see, seeFailure } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

const tabs = () =>
  screen.getAllByRole('tab').map((tab) => tab.props['aria-label'] ?? tab.props.accessibilityLabel)

test('who may only read sees six tabs, and a link opens the withdrawals all the same', async () => {
  await renderConsole('/admin/finance?highlightWid=2', 'cashier', {
    before: ({ transact }) =>
      transact((db) => {
        const { id } = db(accounts).find({ role: 'admin', username: 'cashier' })!
        db(accounts).update(id, { permissions: listOf('cashier', { 'finance.payout': false }) })
      }),
  })
  await see('盈利提现')
  expect(tabs()).toEqual(['盈利提现', '营收报表', '订单对账', '分润结算单', '商城分账', '退款审批'])
  expect(screen.queryByRole('tab', { selected: true })).toBeNull()
})

test('a city sees its badge in place of the switcher', async () => {
  await renderConsole('/branch/platform-rate', 'chongqing-finance')
  await see('当前范围：重庆市（仅本市数据）')
  await see(/^后台提现终审/)
  expect(screen.queryByText('财务城市')).toBeNull()
})

test('a list of cities that failed is no empty list, and can be read again', async () => {
  await renderConsole('/admin/finance', 'hq-finance', {
    before: (backend) => failRead(backend, '/api/v1/location/cities'),
  })
  await press('财务城市：全国')
  await see(/^加载失败/)
  expect(screen.queryByText('暂无已开通城市')).toBeNull()
  await retry()
  await choose('重庆')
  await press('财务城市：重庆')
  expect(screen.getByRole('radio', { name: '重庆' })).toBeChecked()
})

test('when another city cannot be read, its failure stands in place of the earlier money', async () => {
  const backend = await renderConsole('/admin/finance', 'hq-finance')
  await press(/^提现审批/, 'tab')
  await see(/王秀兰/)
  await press('财务城市：全国')
  failRead(backend, '/api/v1/admin/finance/withdrawals', 3)
  await choose('重庆')
  await seeFailure()
  await gone(/王秀兰|¥400/)
})
