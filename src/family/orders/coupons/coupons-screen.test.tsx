import { clientOf } from '@backend/client'
import {
  arriveAt,
  failRead,
  press,
  pressText,
  pressTwice,
  retry,
  see,
  seeFailure,
} from '@test/gestures'
import { renderApp } from '@test/render-app'
import { fireEvent, screen, waitFor, within } from '@testing-library/react-native'
import type { FamilyCoupon } from '@/domain/orders/coupon'
import { offerOf, tabOf } from './coupon-rules'

const login = { role: 'family', phone: '13800000001' } as const
const CLAIM = '/api/v1/family/coupons/claim'

test.each<[string, string | undefined, string | undefined]>([
  ['unused', '2026-05-02T00:00:00+08:00', 'usable'],
  ['unused', '2026-04-30 23:59:59', 'expired'],
  ['unused', undefined, 'usable'],
  ['unused', '长期', 'usable'],
  ['expired', '2027-01-01', 'expired'],
  ['used', '2026-01-01', 'used'],
  ['frozen', '2027-01-01', undefined],
  ['frozen', '2026-01-01', 'expired'],
])('a coupon that is %s and ends %s stands under %s', (status, expire_at, tab) => {
  const now = Date.parse('2026-05-01T12:00:00+08:00')
  expect(tabOf({ status, expire_at } as FamilyCoupon, now)).toBe(tab)
})

test.each([
  [{}, '无门槛 | 长期有效 | 剩余 不限量 · 限领 1 张'],
  [
    { minAmount: 99.5, validDays: 30, expireAt: '2026-06-01', totalQty: 5, perUserLimit: 2 },
    '满99.5可用 | 领取后 30 天内有效 | 剩余 5 张 · 限领 2 张',
  ],
  [
    { validDays: 0, expireAt: '2026-06-01T00:00:00+08:00', totalQty: 5, receivedQty: 7 },
    '无门槛 | 有效期至 2026-06-01 | 剩余 0 张 · 限领 1 张',
  ],
])('the offer %j', (template, text) => {
  expect(Object.values(offerOf(template)).join(' | ')).toBe(text)
})

test('a coupon is claimed up to its limit', async () => {
  const backend = await renderApp('/family/coupons', { login })
  await screen.findByText('上门助浴专享券')
  await pressText('领券中心')
  const sheet = within(await screen.findByLabelText('领券中心'))
  const first = (await screen.findAllByText('领取'))[0]!
  expect(await sheet.findByText('上门助浴专享券')).toBeOnTheScreen()

  // Meanwhile another device of the family takes the last one.
  const { records } = backend.levers
  const [template] = records('coupon_templates').filter(
    (one) => (one as { title?: string }).title === '上门助浴专享券',
  )
  await clientOf(backend, login)('POST', CLAIM, { body: { templateId: template?.id } })
  const held = records('family_coupons').length
  fireEvent.press(first)
  await screen.findByText('每人限领2张，您已领取')
  expect(records('family_coupons')).toHaveLength(held)

  await waitFor(() => expect(sheet.queryByText('上门助浴专享券')).toBeNull())
  // Of this one the family may have three, but a quick finger means one.
  await pressTwice('领取')
  await screen.findByText('领取成功')
  expect(records('family_coupons')).toHaveLength(held + 1)
})

test('used coupons cannot be used again', async () => {
  await renderApp('/family/coupons', { login })
  await screen.findByText('去使用')
  await pressText('已使用')
  await screen.findByText('新客首单立减券')
  expect(screen.queryByText('去使用')).toBeNull()
  await pressText('可用')
  await pressText('去使用')
  await arriveAt('/')
})

test('coupons that cannot be read are not called none', async () => {
  const app = await renderApp('/family/coupons', {
    login,
    before: (backend) => failRead(backend, '/api/v1/family/coupons'),
  })
  await seeFailure()
  expect(screen.queryByText(/^暂无/)).toBeNull()
  await retry()
  await see('上门助浴专享券')

  failRead(app, '/api/v1/family/coupon-templates/claimable')
  await press('领券中心')
  await retry()
  await see('领取')
})
