import { clientOf } from '@backend/client'
import {
  failRead,
  field,
  press,
  pressReturn,
  retry,
  see,
  seeFailure,
  switchTo,
  textIn,
  told,
  type,
} from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { act, fireEvent, screen, waitFor, within } from 'expo-router/testing-library'
import { read } from '@/core/api/request'

const CONFIGS = '/api/v1/admin/configs'

/** Two fields have this label: the configuration key's, then the panel's. */
const RADIUS = '派单半径（公里）'
const limit = () => screen.getAllByLabelText(RADIUS, { includeHiddenElements: true })[0]!
const inLimit = (event: string, text?: string) =>
  act(async () => void fireEvent(limit(), event, text))

type Element = ReturnType<typeof screen.getByText>

const rowOf = (inner: Element): Element =>
  inner.props.role === 'row' ? inner : rowOf(inner.parent!)

async function open() {
  const backend = await renderConsole('/admin/dispatch-rules')
  await see('推送人数')
  await see('资质校验开关')
  await waitFor(() => expect(limit().props.value).toBe('20'))
  return backend
}

test('each panel saves its own values, as they were typed', async () => {
  await open()
  type(RADIUS, '2.')
  type(RADIUS, `${textIn(RADIUS)}5`)
  await press('刷新')
  await pressReturn(RADIUS)
  await see('派单规则已更新')

  type('推送人数', '2.5')
  type('推送超时时限（分钟）', '121')
  await press('保存配置')
  await told('推送人数需为 1~10 的整数')
  type('推送人数', '1')
  await press('保存配置')
  await told('超时时限需为 1~120 的分钟整数')
  type('推送超时时限（分钟）', '120')
  await switchTo('启用自动派单', false)
  await press('保存配置')
  await see('派单调度配置已更新，新订单即时生效')

  expect(await read('/api/v1/admin/config/dispatch-rules')).toMatchObject({ dispatchRadiusKm: 2.5 })
  expect(await read('/api/v1/admin/config/dispatch')).toMatchObject({
    push_count: 1,
    push_timeout_min: 120,
    auto_dispatch_enabled: false,
  })
})

test('with one push a new order waits for one caregiver, and five minutes later for all', async () => {
  const backend = await open()
  const { levers } = backend
  for (const phone of ['13800000101', '13800000103']) levers.setCaregiver({ phone, isOnline: true })
  const other = clientOf(backend, { role: 'caregiver', phone: '13800000103' })
  const hall = async () => (await other('GET', '/api/v1/caregiver/hall')).body.available
  const theOrder = expect.objectContaining({ id: 6 })
  async function seePush(result: string) {
    await press('刷新')
    await waitFor(() => within(rowOf(screen.getByText(/^订单 #6 · /))).getByText(result))
  }

  type('推送人数', '1')
  await press('保存配置')
  await see('派单调度配置已更新，新订单即时生效')
  levers.playOrder({ id: 6, move: 'pay' })
  await seePush('等待中')
  expect(await hall()).not.toContainEqual(theOrder)
  levers.advanceClock(5 * 60_000)
  await seePush('超时')
  expect(await hall()).toContainEqual(theOrder)
})

test('a configuration key saves itself once for Enter and the blur that follows', async () => {
  const backend = await open()
  const isQuiet = () => expect(screen.queryByTestId('dialog-host')).toBeNull()
  await inLimit('blur')
  isQuiet()

  await inLimit('changeText', 'Infinity')
  await inLimit('submitEditing')
  await told(`${RADIUS}需为大于 0 的数字`)
  await inLimit('blur')
  isQuiet()

  const refusal = { status: 403, body: { error: '无权' }, times: 2 }
  backend.levers.planFault({ path: CONFIGS, method: 'PUT', ...refusal })
  await inLimit('changeText', '12')
  for (const _ of ['left', 'left again']) {
    await inLimit('blur')
    await told('保存失败')
  }
  expect(limit().props.value).toBe('12')
  await inLimit('submitEditing')
  await inLimit('blur')
  await see(`${RADIUS}已更新`)
  await inLimit('blur')
  isQuiet()
  expect(await read(CONFIGS)).toMatchObject({ configs: { dispatch_radius_km: 12 } })
})

test('what could not be read cannot be saved', async () => {
  await renderConsole('/admin/dispatch-rules', 'hq', {
    before: (backend) => failRead(backend, '/api/v1/admin/config/dispatch'),
  })
  await seeFailure()
  await see('资质校验开关')
  expect(screen.getAllByText('保存配置')).toHaveLength(1)
  expect(screen.queryByText('推送人数')).toBeNull()
  await retry()
  await see('推送人数')
})

test('an inspector sees the values, and a city account not even those', async () => {
  await renderConsole('/branch/dispatch-rules?inspect=1')
  await see('推送人数')
  expect(field('推送人数').props.editable).toBe(false)
  expect(screen.queryByText('保存配置')).toBeNull()
  screen.unmount()

  await renderConsole('/branch/dispatch-rules', 'chengdu')
  await see(/无权访问/)
})
