import { ApiError } from '@/core/api/api'
import type { OrderStatus } from '@/core/status/order-status'
import { creationFailure, nextStep, settledTexts } from './pay-rules'

test.each([
  ['paid', '订单已支付', '当前订单状态为「已支付」'],
  ['booked', '订单已支付', '当前订单状态为「待接单」'],
  ['cancelled', '该订单无需支付', '当前订单状态为「已取消」'],
  ['refunding', '该订单无需支付', '当前订单状态为「退款中」'],
  ['constructor', '该订单无需支付', '当前订单状态为「未知状态」'],
  [undefined, '该订单无需支付', '当前订单无需进行支付操作'],
])('nothing to pay: %s', (code, title, text) => {
  const order = { status: code as OrderStatus, session_id: code === 'booked' ? 9 : undefined }
  expect(settledTexts(order)).toMatchObject({ title, text })
})

const PAGE = 'https://pay.example'
const NO_WAY = '支付渠道未返回跳转信息，请稍后重试或联系客服'

test.each([
  ['alipay', { orderString: 's', payUrl: PAGE }, true, { way: 'app' }],
  ['alipay', { orderString: 's', payUrl: PAGE }, false, { way: 'page', address: PAGE }],
  ['wx', { prepayId: 'p', h5Url: PAGE }, true, { way: 'app' }],
  ['wx', { h5Url: PAGE, payForm: {} }, true, { way: 'page', address: PAGE }],
  // The other channel's fields do not count.
  ['wx', { orderString: 's', payUrl: PAGE }, true, { way: 'none', problem: NO_WAY }],
  [
    ...(['alipay', { payForm: '<form>' }, true] as const),
    { way: 'none', problem: '支付跳转信息异常，请稍后重试或联系客服' },
  ],
] as const)('%s goes on with %j (apps: %s)', (method, answer, hasApps, step) => {
  expect(nextStep(method, answer, hasApps)).toEqual(step)
})

test.each([
  [new TypeError('Failed to fetch'), '网络异常，请检查网络后重试'],
  [new ApiError(503, { error: 'x' }), '支付渠道暂时不可用，请稍后重试'],
  [new ApiError(502, null), '支付网关异常，请稍后重试'],
  [new ApiError(404, { error: '订单不存在' }), '订单不存在'],
  [new ApiError(500, null), '请求失败(500)'],
])('%s: %s', (error, text) => {
  expect(creationFailure(error)).toBe(text)
})
