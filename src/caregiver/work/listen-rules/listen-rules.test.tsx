import { clientOf } from '@backend/client'
import { press, retry, see, textIn, tick, told, type } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen, waitFor } from 'expo-router/testing-library'
import { reloadShown } from '@/core/query/query-client'
import { LISTEN_RULES_DEFAULT, listenErrors, rulesOf } from './listen-rules'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const login = { role: 'caregiver', phone: '13800000101' } as const
const path = '/api/v1/caregiver/listen-rules'
const NONE = { ...LISTEN_RULES_DEFAULT, minAmount: null }

const AMOUNT = '单笔最低金额'
const open = () => act(() => router.push('/caregiver/listen-rules'))

/** Starts on the screen from which the rules are opened. */
async function start(saved: object = {}) {
  const backend = await renderApp('/caregiver/insurance', { login })
  await screen.findByText('保障生效中')
  const ask = clientOf(backend, login)
  await ask('PUT', path, { body: { ...NONE, ...saved } })
  return { levers: backend.levers, stored: async () => (await ask('GET', path)).body }
}

test('what is chosen is saved in its order; a distance without a chip stays, another city’s area goes', async () => {
  const { stored } = await start({ maxDistanceKm: 15, areas: [50010301] })
  open()
  await press('预约单', 'checkbox')
  await press('上门服务单', 'checkbox')
  await press('凌晨 00-06', 'checkbox')
  await press('凌晨 00-06', 'checkbox')
  await press('3 单', 'radio')
  await tick((await screen.findAllByText(/片区$/))[1]!.props.children)
  type(AMOUNT, '五十')
  await press('保存')
  await screen.findByText('单笔最低金额需为不小于 0 的数字')
  type(AMOUNT, ' 50.5 ')
  await press('保存')
  await screen.findByText('听单设置已保存')
  await waitFor(() => expect(screen).toHavePathname('/caregiver/insurance'))
  expect(await stored()).toEqual({
    orderTypes: ['appointment', 'service'],
    timeSlots: [],
    maxDistanceKm: 15,
    dailyLimit: 3,
    minAmount: 50.5,
    areas: [51010401],
  })
})

test('a reset counts only once it is saved; a save that fails keeps the form', async () => {
  const { levers, stored } = await start({ dailyLimit: 2, minAmount: 80 })
  async function reset() {
    open()
    await screen.findByRole('radio', { name: '2 单', checked: true })
    await press('恢复默认')
    await screen.findByText('将清空全部听单设置，恢复为「不限」。')
    await press('恢复默认')
    expect(await screen.findAllByRole('radio', { name: '不限', checked: true })).toHaveLength(2)
  }
  await reset()
  await press('返回')
  await told('听单设置尚未保存', '确定离开')
  await reset()
  levers.planFault({ path, method: 'PUT', status: 200, body: '<html>请先登录本店网络</html>' })
  await press('保存')
  expect(screen.queryByText('听单设置已保存')).toBeNull()
  expect(await stored()).toMatchObject({ dailyLimit: 2, minAmount: 80 })
  await press('保存')
  await screen.findByText('听单设置已保存')
  expect(await stored()).toEqual(NONE)
})

test('without the rules there is no form; without the areas there is', async () => {
  const { levers } = await start()
  levers.planFault({ path, status: 400, body: { message: '暂时无法读取' } })
  levers.planFault({ path: '/api/v1/location/areas', status: 400 })
  open()
  await screen.findByText('暂时无法读取')
  expect(screen.queryByText('保存')).toBeNull()
  await press('点击重试')
  await screen.findByText('指定服务片区')
  await see('系统繁忙，请稍后重试')
  expect(screen.queryByText('暂无可选片区')).toBeNull()
  type(AMOUNT, '60')
  await retry()
  await screen.findAllByRole('checkbox', { name: /片区$/ })
  await act(reloadShown)
  expect(textIn(AMOUNT)).toBe('60')
})

test.each([
  ['  ', null],
  ['0', 0],
  ['８０', 80],
  ['-1', undefined],
  ['Infinity', undefined],
])('the amount "%s" is %s', (minAmount, sent) => {
  const form = { ...LISTEN_RULES_DEFAULT, minAmount }
  expect(listenErrors(form).minAmount ? undefined : rulesOf(form).minAmount).toBe(sent)
})
