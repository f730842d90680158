import {
  arriveAt,
  failRead,
  field,
  press,
  retry,
  see,
  seeFailure,
  textIn,
  told,
  type,
} from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, fireEvent, screen, waitFor } from 'expo-router/testing-library'

const PATH = '/api/v1/family/pay-methods'
const login = { role: 'family', phone: '13800000002' } as const

async function refused(text: string) {
  await press('确认绑定')
  expect(screen.getByText(text)).toBeTruthy()
  await press('确定')
}

test('a card and an account are saved masked; one is the default, one goes after a question', async () => {
  const { levers } = await renderApp('/family/pay-methods', { login })
  await screen.findByText('还未绑定支付方式')
  await press('+ 添加支付方式')
  await refused('请填写账户名称')
  type('账户名称', ' 工资卡 ')
  type('银行卡号', '  ')
  await refused('请填写银行卡号')
  type('银行卡号', '6222020200112233')
  fireEvent(field('银行卡号'), 'blur')
  await see('卡号可能有误，请对照银行卡核对')
  await refused('请填写开户行')
  type('开户银行', '招商银行')
  await press('确认绑定')
  expect(await screen.findByText('银行卡 · 招商银行 · ************2233')).toBeTruthy()
  expect(screen.getByText('默认')).toBeTruthy()
  expect(screen.queryByText('添加支付方式')).toBeNull()

  await press('+ 添加支付方式')
  await press('微信支付', 'radio')
  expect(screen.queryByLabelText('开户银行')).toBeNull()
  type('账户名称', '我的微信')
  await refused('请填写账号')
  type('账号', 'lao_zhou')
  levers.planFault({ path: PATH, method: 'POST', status: 409, body: { error: '该账号已绑定' } })
  await refused('该账号已绑定')
  await press('确认绑定')
  expect(await screen.findByText('微信支付 · ******ou')).toBeTruthy()
  const saved = () => levers.records('pay_methods')
  expect(saved()).toMatchObject([{ is_default: true }, { is_default: false }])

  await press('设为默认支付方式')
  await waitFor(() => expect(saved()).toMatchObject([{ is_default: false }, { is_default: true }]))
  await press('解绑工资卡')
  expect(screen.getByText('确定解绑「工资卡」吗？')).toBeTruthy()
  await press('取消')
  expect(saved()).toHaveLength(2)
  await press('解绑工资卡')
  await press('解绑')
  await waitFor(() => expect(screen.queryByText('工资卡')).toBeNull())
  expect(saved()).toMatchObject([{ label: '我的微信' }])
})

test('a closed form begins anew; an unknown kind shows as a card', async () => {
  const { levers } = await renderApp('/family/pay-methods', { login })
  await press('+ 添加支付方式')
  await press('支付宝', 'radio')
  type('账户名称', '我的支付宝')
  type('账号', '13800000002')
  await press('确认绑定')
  await screen.findByText('支付宝 · ********002')
  await press('+ 添加支付方式')
  await press('微信支付', 'radio')
  type('账户名称', '我的微信')
  await press('取消')
  await told('放弃已填写的内容？', '放弃')
  await press('+ 添加支付方式')
  expect(textIn('账户名称')).toBe('')
  expect(screen.getByLabelText('银行卡号')).toBeTruthy()
  await press('取消')

  levers.changeRecord({ name: 'pay_methods', id: 1, changes: { type: 'unionpay' } })
  act(() => router.push('/family/invoices'))
  await screen.findByText('发票抬头管理')
  act(() => router.back())
  await screen.findByText('银行卡 · ********002')
})

test('the menu leads to the pay methods', async () => {
  await renderApp('/family/pay-contract', { login })
  await press('支付方式，银行卡 / 微信 / 支付宝')
  await arriveAt('/family/pay-methods')
})

test('guests are asked to log in', async () => {
  await renderApp('/family/pay-contract')
  await screen.findByText('登录后查看支付与合同')
  act(() => router.push('/family/pay-methods'))
  await arriveAt('/family-login')
})

test('nothing is added to a list that could not be read', async () => {
  await renderApp('/family/pay-methods', { login, before: (backend) => failRead(backend, PATH) })
  await seeFailure()
  expect(screen.queryByText('还未绑定支付方式')).toBeNull()
  expect(screen.getByRole('button', { name: '+ 添加支付方式' })).toBeDisabled()
  await retry()
  await see('还未绑定支付方式')
})
