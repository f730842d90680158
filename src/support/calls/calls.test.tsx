import { answer, failRead, gone, pass, press, retry, see } from '@test/gestures'
import { players } from '@test/phone'
import { renderApp } from '@test/render-app'
import { screen, waitFor } from '@testing-library/react-native'
import { maskX, startText, talkTime } from './call-texts'

const PATH = '/api/v1/call/privacy'
const DIAL = '一键拨号（隐私号）'
const COMPLETED = 1
const ACCEPTED = 4
const OPEN = 5

type Before = NonNullable<Parameters<typeof renderApp>[1]>['before']

const open = (id: number, before?: Before) =>
  renderApp(`/family/order-detail?id=${id}`, {
    login: { role: 'family', phone: '13800000001' },
    before,
  })
async function dial() {
  await press(DIAL)
  await answer('我已了解并同意')
}

test('a call begins with consent, counts its time and leaves a record to listen to', async () => {
  const { levers } = await open(ACCEPTED)
  await screen.findByText(/^联调模式：/)
  await press(DIAL)
  await screen.findByText(/^本次通话将被录音。联调模式下/)
  await answer('取消')
  await pass(100)
  expect([levers.records('privacy_calls'), screen.queryByText(/条$/)]).toEqual([[], null])

  await dial()
  await screen.findByText('通话中 00:00')
  expect(screen.getByText('中间号 170****0004')).toBeTruthy()
  levers.advanceClock(65_000)
  await pass(65_000)
  await press('结束通话')
  await pass(3000)
  expect(screen.getByText('已结束 · 通话时长 01:05')).toBeTruthy()
  await press('关闭')
  await screen.findByText(/ · 中间号 170\*{4}0004 · 模拟$/)

  await press('听录音')
  await waitFor(() => expect(players).toMatchObject([{ playing: true }]))
  await press('停止')
  expect(players).toEqual([])
})

test('nobody can be called before a caregiver has accepted', async () => {
  await open(OPEN)
  const button = await screen.findByRole('button', { name: '当前订单状态暂不支持拨号' })
  expect(button).toBeDisabled()
})

test('a dial that fails says why', async () => {
  const { levers } = await open(ACCEPTED, (backend) =>
    backend.levers.setPrivacyLine({ dials: 'failed' }),
  )
  await dial()
  await screen.findByText('呼叫未能建立，请稍后重试')
  expect(screen.getByText('中间号 —')).toBeTruthy()
  await press('关闭')

  levers.planFault({ path: `${PATH}/dial`, lost: 'request', times: 2 })
  await dial()
  await screen.findByText('呼叫发起失败，请稍后重试')
})

test('a call that is ended before the line has answered stays ended, also on the line', async () => {
  const { levers } = await open(ACCEPTED)
  levers.planFault({ path: `${PATH}/dial`, delay: 3000 })
  levers.planFault({ path: `${PATH}/hangup`, status: 404 })
  await dial()
  await screen.findByText('正在发起呼叫…')
  await press('结束通话')
  await pass(5000)
  expect(screen.getByText('已结束 · 通话时长 00:00')).toBeTruthy()
  expect(levers.records('privacy_calls')).toMatchObject([{ status: 'ended' }])
})

test.each([
  [ACCEPTED, '线路未开通'],
  [COMPLETED, '当前订单状态暂不支持拨号'],
])('with the line off, order %d reads %s', async (id, label) => {
  await open(id, ({ levers }) =>
    levers.changeRecord({ name: 'privacy_settings', id: 1, changes: { enabled: false } }),
  )
  expect(await screen.findByLabelText(label)).toBeDisabled()
  expect(screen.queryByText('模拟')).toBeNull()
})

test('five of seven voice calls are listed; a recording that fails leaves no mark', async () => {
  const records = [1, 2, 3, 4, 5, 6, 7].map((id) => ({
    id: String(id),
    status: 'constructor',
    callerType: 'family',
    calleeType: 'other',
    callerName: '甲',
    calleeName: '乙',
    hasRecording: true,
    recording: id === 1 ? 'done' : 'pending_file',
  }))
  const warn = jest.spyOn(console, 'warn').mockImplementation(() => {})
  await open(COMPLETED, ({ levers }) =>
    levers.planFault({ path: '/api/v1/call/records', status: 200, body: { records } }),
  )
  await screen.findByText('7 条')
  expect(screen.getAllByText('家属 甲 → 护理员 乙')).toHaveLength(5)
  expect(screen.getAllByText('等待接听')).toHaveLength(5)
  await press('听录音')
  await screen.findByText('听录音')
  expect(warn).toHaveBeenCalledWith('[call-record] 录音播放失败:', expect.anything())
  warn.mockRestore()
})

test('calls that cannot be read do not pass for no calls', async () => {
  await open(COMPLETED, (backend) => failRead(backend, `${PATH}/records`))
  await see('隐私号通话记录加载失败')
  await retry()
  await gone('隐私号通话记录加载失败')
})

test('times and numbers', () => {
  expect([61, 120, 59, 0, -3, Number.NaN].map(talkTime)).toEqual([
    '1分1秒',
    '2分0秒',
    '59秒',
    '',
    '',
    '',
  ])
  expect(['1234567', '12345678'].map(maskX)).toEqual(['1234567', '123****5678'])
  expect([undefined, '待定', '2026-05-01 09:30:00'].map(startText)).toEqual([
    '',
    '',
    '2026-05-01 09:30',
  ])
})
