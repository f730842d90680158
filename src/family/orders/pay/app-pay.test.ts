import { AppState, type AppStateStatus } from 'react-native'

const mockWechat = {
  registerApp: jest.fn(),
  isWechatInstalled: jest.fn(),
  requestPayment: jest.fn(),
}
const mockAlipay = { setAlipayScheme: jest.fn(), alipay: jest.fn() }
jest.mock('expo-native-wechat', () => mockWechat)
jest.mock('@uiw/react-native-alipay', () => ({ __esModule: true, default: mockAlipay }))

import { FLAVOR_FEATURES } from '@/core/flavor'
import { payWithAlipay, payWithWechat } from './app-pay'

const PREPAY = {
  partnerId: '1900',
  prepayId: 'wx20',
  nonceStr: '',
  timeStamp: '',
  package: '',
  sign: 'ABC',
}
const UNDONE = '微信支付未完成，请重试'

test('WeChat is registered once, after a failure again, and before it is looked for', async () => {
  expect(await payWithWechat({ ...PREPAY, sign: '' })).toEqual({
    ok: false,
    msg: '微信支付参数缺失，请重试',
  })
  expect(mockWechat.registerApp).not.toHaveBeenCalled()

  mockWechat.registerApp.mockRejectedValueOnce(new Error('offline'))
  expect(await payWithWechat(PREPAY)).toEqual({ ok: false, msg: UNDONE })
  mockWechat.registerApp.mockResolvedValue({ success: true })
  mockWechat.isWechatInstalled.mockResolvedValue({ success: false })
  for (const _ of [1, 2]) {
    expect(await payWithWechat(PREPAY)).toEqual({
      ok: false,
      msg: '未检测到微信客户端，请先安装微信',
    })
  }
  expect(mockWechat.registerApp).toHaveBeenCalledTimes(2)
})

const refused = (number: number) => new Error(`[Native Wechat]: (${number}) null`)

test.each([
  ['paid', Promise.resolve({ errorCode: 0 }), { ok: true }],
  ['cancelled', refused(-2), { ok: false, code: 'CANCELLED', msg: '已取消支付' }],
  ['its own code', refused(-1), { ok: false, code: '-1', msg: UNDONE }],
  ['no code', Promise.resolve({}), { ok: false, code: '', msg: UNDONE }],
  ['a broken call', new Error('module missing'), { ok: false, msg: UNDONE }],
])('WeChat: %s', async (_, answer, outcome) => {
  mockWechat.isWechatInstalled.mockResolvedValue({ success: true })
  mockWechat.requestPayment.mockImplementationOnce(async () => {
    if (answer instanceof Error) throw answer
    return answer
  })
  expect(await payWithWechat(PREPAY)).toEqual(outcome)
  expect(mockWechat.requestPayment).toHaveBeenLastCalledWith(PREPAY)
})

test('who comes back from WeChat without a word may have paid; who never got there has not', async () => {
  jest.useFakeTimers()
  const listen = jest.spyOn(AppState, 'addEventListener')
  mockWechat.requestPayment.mockReturnValue(new Promise(() => {}))
  const left = payWithWechat(PREPAY)
  await jest.advanceTimersByTimeAsync(100)
  const change = listen.mock.lastCall?.[1] as (state: AppStateStatus) => void
  change('background')
  await jest.advanceTimersByTimeAsync(60_000)
  change('active')
  await jest.advanceTimersByTimeAsync(10_000)
  expect(await left).toMatchObject({ ok: false, code: 'UNKNOWN' })

  const unopened = payWithWechat(PREPAY)
  await jest.advanceTimersByTimeAsync(10_000)
  expect(await unopened).toEqual({ ok: false, msg: UNDONE })
  jest.useRealTimers()
})

const CONFIRMING = '支付结果确认中，请稍后在订单列表查看'
const NOT_PAID = '支付宝支付未完成，请重试'

test.each([
  [{ resultStatus: '9000' }, { ok: true }],
  [{ resultStatus: 9000 }, { ok: true }],
  [{ resultStatus: '6001' }, { ok: false, code: 'CANCELLED', msg: '已取消支付' }],
  [{ resultStatus: '8000' }, { ok: false, code: 'UNKNOWN', msg: CONFIRMING }],
  [{ resultStatus: '6004' }, { ok: false, code: 'UNKNOWN', msg: CONFIRMING }],
  [{ resultStatus: '4000' }, { ok: false, code: '4000', msg: NOT_PAID }],
  [{}, { ok: false, msg: NOT_PAID }],
  [null, { ok: false, msg: NOT_PAID }],
])('Alipay: %j', async (answer, outcome) => {
  mockAlipay.alipay.mockResolvedValueOnce(answer)
  expect(await payWithAlipay('signed')).toEqual(outcome)
  expect(mockAlipay.alipay).toHaveBeenLastCalledWith('signed')
})

test('nothing reaches an app without an order, or in an app that takes no payments', async () => {
  mockAlipay.alipay.mockClear()
  expect((await payWithAlipay('')).msg).toBe('支付宝支付参数缺失，请重试')
  const feature = jest.replaceProperty(FLAVOR_FEATURES, 'payment', false)
  const none = { ok: false, msg: '当前安装包未开通支付功能' }
  expect([await payWithAlipay('signed'), await payWithWechat()]).toEqual([none, none])
  feature.restore()
  expect(mockAlipay.alipay).not.toHaveBeenCalled()
})
