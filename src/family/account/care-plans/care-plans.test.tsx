import { adjustPlan, HANDWRITING } from '@backend/orders/order-test-world'
import { arriveAt, failRead, press, pressTwice, retry, see, tick, told } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { fireEvent, screen } from 'expo-router/testing-library'
import { curMonthStr, shiftMonth } from '@/domain/care-plans/plan-month'

let mockPng: string | undefined
jest.mock('react-native-svg/lib/commonjs/fabric/NativeSvgViewModule', () => ({
  default: { toDataURL: (_: unknown, __: unknown, tell: (png?: string) => void) => tell(mockPng) },
}))
beforeEach(() => {
  mockPng = HANDWRITING
})

const login = { role: 'family', phone: '13800000001' } as const
const SUBMIT = '提交签字确认'
const STATEMENT = '本人已阅读并确认上述护理计划'
const MISSING = '护理计划不存在或已被移除'

const submit = () => screen.getByRole('button', { name: SUBMIT })

async function touchPad() {
  const nativeEvent = { locationX: 20, locationY: 30, touches: [], changedTouches: [] }
  fireEvent(await screen.findByLabelText('手写签名区'), 'responderGrant', { nativeEvent })
}

test('a plan that is adjusted under the pen is read anew and signed anew', async () => {
  const backend = await renderApp('/family/care-plans', { login })
  await see('1 份计划待你签字确认，确认后护理服务方可按计划执行')
  await press('陈桂芳，待我确认')
  await see('v1（当前版本，未经过调整）')
  await press('签字确认本计划')
  await touchPad()
  expect(submit()).toBeDisabled()
  await tick(STATEMENT)

  const items = [{ serviceName: '陪同散步', freqPerWeek: 3, durationMinutes: 30 }]
  await adjustPlan(backend, 2, items)
  await press(SUBMIT)
  await see('护理计划已调整，请重新阅读后再签字')
  await told('签字失败')
  await see('· 陪同散步：每周 3 次，单次 30 分钟')
  await see('请在框内手写签名')
  expect(screen.getByRole('checkbox', { name: STATEMENT })).not.toBeChecked()

  await tick(STATEMENT)
  expect(submit()).toBeDisabled()
  await touchPad()
  await pressTwice(SUBMIT)
  await told('签字成功', '好的')
  await arriveAt('/family/care-plan-detail')
  await see('v2 · 林晓雯')
  await see('居家助餐(每周2次)、修剪指甲(每周1次)')
  expect(screen.queryByText('签字确认本计划')).toBeNull()
  expect(screen.queryByText('无需签字')).toBeNull()
})

test('ink and tick outlast a failed export and a refusal', async () => {
  const { levers } = await renderApp('/family/care-plan-sign?id=2', { login })
  await touchPad()
  await tick(STATEMENT)
  mockPng = undefined
  await press(SUBMIT)
  await told('签名导出失败')
  mockPng = HANDWRITING
  const path = '/api/v1/family/care-plans/2/confirm'
  levers.planFault({ path, status: 400, body: { error: '签名不清晰' } })
  await press(SUBMIT)
  await told('签名不清晰')
  await press(SUBMIT)
  await told('签字成功', '去预约')
  await arriveAt('/family/services')
  // Nobody comes back to a form that is signed.
  expect(router.canGoBack()).toBe(false)
})

test('a signed plan sends the family back', async () => {
  await renderApp('/family/care-plan-sign?id=1', { login })
  await see('无需签字')
  await arriveAt('/family/care-plans')
})

test.each([
  ['detail?id=2', '13800000002'],
  ['sign?id=2', '13800000002'],
  ['detail?id=2%2F..%2F1', login.phone],
])('care-plan-%s shows %s nothing', async (page, phone) => {
  await renderApp(`/family/care-plan-${page}`, { login: { ...login, phone } })
  await see(MISSING)
  expect(screen.queryByText(/陈桂芳|林国栋/)).toBeNull()
})

test('a failed read is neither an empty month nor a missing plan', async () => {
  const backend = await renderApp('/family/care-plans', {
    login,
    before: (backend) => failRead(backend, '/api/v1/family/care-plans'),
  })
  await retry()
  for (const _ of [1, 2]) await press('下个月')
  await see(`${shiftMonth(curMonthStr(), 2)} 暂无护理计划`)
  for (const _ of [1, 2]) await press('上个月')
  failRead(backend, '/api/v1/family/care-plans/1')
  await press(/^林国栋/)
  await retry()
  await see('合规达标')
})
