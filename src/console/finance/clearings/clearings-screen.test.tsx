import { choose, failRead, gone, press, pressText, retry, see, told, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen } from 'expo-router/testing-library'
import { fmtCents, ratioText } from './clearing-texts'

const PATH = '/api/v1/admin/finance/clearings'

type Backend = Awaited<ReturnType<typeof renderConsole>>

const months = {
  now: () => Date.parse('2026-05-01T09:30:00+08:00'),
  before: ({ levers }: Backend) => levers.addTwoMonths(undefined),
}

test.each([
  [{ hq: 0.35, franchisee: null, caregiver: 0.65 }, '直营两方 总部35% / 护理员65%'],
  [{ hq: 0.145, franchisee: 0, caregiver: null }, '总部15% / 城市0% / 护理员—%'],
  [null, '—'],
])('the ratio %j reads %s', (ratio, text) => expect(ratioText(ratio)).toBe(text))

test('a sum counts what there is, also where an amount is left out', () =>
  expect(fmtCents(12_000, undefined, 50)).toBe('¥120.50'))

test('a city pages and filters its own sheets, and opens a reversal', async () => {
  await renderConsole('/branch/clearings', 'chongqing-finance', months)
  await see('第 1 / 2 页（共 26 条）')
  await press('下一页')
  await see('第 2 / 2 页（共 26 条）')
  // A chip takes the dates as they stand.
  type('开始日期', '2026-04-01')
  await choose('已回退')
  await gone(/^第 /)
  await pressText(/^QF2604/)
  await see('三方分账')
  for (const amount of ['¥-39.00', '¥-5.85', '¥-7.80', '¥-25.35']) await see(amount)
  await see('出行补贴（出差费）¥0.00')
  await see('分润 总部15% / 城市20% / 护理员65%')
  await see(/^备注：退款冲正，原结算单 QF2604/)
})

test('the export takes dates that were only typed, and tells its failure', async () => {
  const { levers } = await renderConsole('/admin/finance/clearings', 'hq-finance')
  await choose('已提现')
  await see('暂无清分单')
  type('开始日期', '2024-05-01')
  levers.planFault({ path: `${PATH}/export`, status: 500 })
  const fetched = jest.spyOn(globalThis, 'fetch')
  await press('导出CSV')
  await told('导出失败')
  expect(fetched.mock.calls.map(([address]) => address)).toContainEqual(
    expect.stringMatching(/clearings\/export\?start=2024-05-01&status=withdrawn$/),
  )
})

test('another finance city whose read fails shows none of the earlier figures', async () => {
  const backend = await renderConsole('/admin/finance/clearings', 'hq-finance', months)
  await see('第 1 / 3 页（共 54 条）')
  await choose('已回退')
  await gone(/^第 /)
  act(() => router.push('/admin/finance'))
  await press('财务城市：全国')
  await choose('重庆')
  await see('重庆')
  failRead(backend, PATH)
  act(() => router.back())
  await see('加载失败')
  expect(screen.queryByText(/^¥/)).toBeNull()
  await retry()
  await see('第 1 / 2 页（共 26 条）')
})
