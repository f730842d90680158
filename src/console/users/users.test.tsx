import type { Platform } from '@backend/core/platform'
import {
  arriveAt,
  choose,
  failRead,
  gone,
  pass,
  press,
  pressText,
  pressTwice,
  retry,
  see,
  textIn,
  told,
  type,
} from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { setStringAsync } from 'expo-clipboard'
import { fireEvent, screen, within } from 'expo-router/testing-library'
import { Linking } from 'react-native'

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }))

const REASON = '请填写封禁原因（必填）'

const accountOf = ({ levers }: Platform, phone: string) =>
  (levers.records('accounts') as { id: number; phone?: string }[]).find(
    (one) => one.phone === phone,
  )!

/** 沈嘉宁 of 成都 and 冉小艺 of 重庆 open their apps. */
async function withFamiliesOnline(path: string, as: string) {
  const backend = await renderConsole(path, as)
  await see('当前无在线用户')
  backend.levers.addFamilies(undefined)
  for (const phone of ['13600002901', '13600002903']) {
    backend.levers.playHeartbeat(accountOf(backend, phone))
  }
  await pass(10_000)
  await press('搜索')
  await see('宁宁')
  return backend
}

const line = (label: string) => within(screen.getByLabelText(label))
const reveal = (label: string) => fireEvent.press(line(label).getByRole('button'))

test('a city’s manager sees her own families, and of them no ID number or coordinates', async () => {
  await withFamiliesOnline('/branch/users', 'chengdu')
  await see('在线 1 人 · 每 10 秒自动刷新')
  expect(screen.queryByText(/^(冉小艺|Yi|小唐|远山)$/)).toBeNull()
  expect(screen.queryByLabelText(/^拨打/)).toBeNull()

  await press('沈嘉宁，在线详情')
  await see('四川省成都市****')
  expect(screen.getAllByText('仅授权可见')).toHaveLength(2)
  expect(screen.getAllByText('本地')).toHaveLength(2)
  expect(line('身份证住址').queryByRole('button')).toBeNull()
  reveal('身份证号')
  await see('无权查看')
  expect(line('身份证号').queryByRole('button')).toBeNull()
  reveal('手机号')
  await see('13600002901')
  await press('关闭')

  await pressText('宁宁')
  await see('账号权益')
  expect(screen.queryByText(/^(封禁账号|重置登录密码)$/)).toBeNull()
  await press('进入订单调度中心')
  await arriveAt('/branch/orders')
})

test('a reveal shows the one field that was asked for, and goes with its drawer', async () => {
  const backend = await withFamiliesOnline('/admin/users', 'hq')
  const { id } = accountOf(backend, '13600002901')
  await press('沈嘉宁，在线详情')
  await see('四川省成都市****')
  backend.levers.planFault({ path: `/api/v1/admin/users/${id}/reveal-sensitive`, status: 500 })
  reveal('身份证号')
  await see('无权查看该用户信息')
  reveal('身份证号')
  await see(/^51019919870615004.$/)
  expect(screen.queryByText(/^(13600002901|无权查看该用户信息)$/)).toBeNull()

  jest.mocked(setStringAsync).mockResolvedValueOnce(false)
  await press('2001:db8:…:1 点击复制完整')
  await told('请手动复制')
  expect(setStringAsync).toHaveBeenCalledWith('2001:db8:3c10:1a2b:0:0:0:1')

  await press('关闭')
  await press('沈嘉宁，在线详情')
  await see(/^510\*{11}/)
  await press('关闭')

  await choose('封禁中')
  await see('共 1 人')
  await pressText('桐桐妈')
  await see('多次恶意下单后取消')

  // The poll rests under another page: the fault waits for the return.
  backend.levers.planFault({ path: '/api/v1/admin/users/online', status: 500 })
  await pass(20_000)
  await press('返回')
  await see('在线数据暂不可用')
})

test('a ban needs its reason, keeps it after a failure, and is sent once', async () => {
  const backend = await renderConsole('/admin/users/1')
  await press('封禁账号')
  type(REASON, '  ')
  await press('确认封禁')
  await told('请填写封禁原因')

  await choose('30天')
  await choose('永久')
  type(REASON, ' 盗用他人账号 ')
  backend.levers.planFault({ path: '/api/v1/admin/users/1/ban', status: 400 })
  await press('确认封禁')
  await told('操作失败')
  expect(textIn(REASON)).toBe(' 盗用他人账号 ')
  await pressTwice('确认封禁')
  await see('操作已生效')
  await see('已封禁')
  await see('盗用他人账号')
  expect(screen.queryByText(/^2099/)).toBeNull()

  await press('解封账号')
  await see('操作已生效')
  await gone('已封禁')
  await press('进入订单调度中心')
  await arriveAt('/admin/orders')
})

test('a call is logged, and only a missing account is said not to exist', async () => {
  const dialled = jest.spyOn(Linking, 'openURL').mockResolvedValue(true)
  const backend = await renderConsole('/admin/users/1')
  await see('最近回访：-')
  await press('拨打用户电话')
  await see(/^最近回访：\d{4}-/)
  expect(dialled).toHaveBeenCalledWith('tel:13800000001')

  failRead(backend, '/api/v1/admin/users/1')
  await press('刷新')
  await see(/^加载失败/)
  await see('姓名：林晓雯')
  backend.levers.changeRecord({ name: 'accounts', id: 1, changes: { deletedAt: 1 } })
  await retry()
  await see('用户不存在')
  expect(screen.queryByText('封禁账号')).toBeNull()
})

test('an account that is cooling off can only be restored', async () => {
  await renderConsole('/admin/users')
  await see('小田')
  const dials = screen.getAllByRole('button', { name: /^拨打 / })
  expect(dials).toHaveLength(screen.getAllByText(/^累计 \d+ 单$/).length - 1)
  await pressText('小田')
  await see('已注销（冷静期）')
  expect(screen.queryByText(/^(封禁账号|拨打用户电话|重置登录密码)$/)).toBeNull()
  await press('恢复账号')
  await see('操作已生效')
  await see('封禁账号')
})
