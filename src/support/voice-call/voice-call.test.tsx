import { gone, pass, press, pressTwice, see, told } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { act, screen, waitFor } from '@testing-library/react-native'
import * as voiceRoom from '@/device/voice-room'

const family = { role: 'family', phone: '13800000001' } as const

type Backend = Awaited<ReturnType<typeof renderApp>>
const calls = ({ levers }: Backend) => levers.records('voice_calls').slice(3)

beforeEach(() => void jest.spyOn(console, 'warn').mockImplementation(() => {}))
afterEach(() => jest.restoreAllMocks())

test('without a voice room a caller is told so, and nothing is sent', async () => {
  const backend = await renderApp('/family/order-chat?id=4', { login: family })
  await see('暂无消息，打个招呼吧')
  await press('语音通话')
  await told('当前平台暂不支持应用内语音通话，请在手机 App 内使用')
  expect(calls(backend)).toEqual([])
})

describe('on a phone that has voice rooms', () => {
  let tell: (event: voiceRoom.TrtcEvent) => void
  const session = {
    onEvent(handler: typeof tell) {
      tell = handler
    },
    join: jest.fn(async () => {}),
    setMuted: jest.fn(),
    setSpeaker: jest.fn(),
    leave: jest.fn(async () => {}),
    destroy: jest.fn(async () => {}),
  }
  async function open() {
    jest.spyOn(voiceRoom, 'isTrtcSdkAvailable').mockReturnValue(true)
    jest.spyOn(voiceRoom, 'createTrtcSession').mockReturnValue(session)
    const backend = await renderApp('/family/order-chat?id=4', { login: family })
    backend.levers.setVoiceService({ real: true, recordingEnabled: true })
    await see('暂无消息，打个招呼吧')
    return backend
  }

  test('a call invites the peer, waits, counts its time and ends at the server', async () => {
    const backend = await open()
    await pressTwice('语音通话')
    await see('本次通话将被录音')
    await screen.findByText(/^【语音通话】家属邀请您/, { includeHiddenElements: true })
    await pass(30_000)
    await see(/^对方暂未接听/)
    act(() => tell({ type: 'remote-joined' }))
    await see(/^通话中 00:3\d$/)
    await gone(/^对方暂未接听/)
    await press('静音')
    expect(session.setMuted).toHaveBeenCalledWith(true)
    await press('挂断')
    await see(/^通话时长 00:3\d$/)
    await waitFor(() => expect(calls(backend)).toMatchObject([{ status: 'missed' }]))
    expect(session.destroy).toHaveBeenCalledTimes(1)
  })

  test('a call that is given up before its answer does not ring on', async () => {
    const backend = await open()
    backend.levers.planFault({ path: '/api/v1/call/start', delay: 2000 })
    await press('语音通话')
    await waitFor(() => expect(calls(backend)).toHaveLength(1))
    await press('挂断')
    await pass(2000)
    await waitFor(() => expect(calls(backend)).toMatchObject([{ status: 'missed' }]))
    expect(screen.queryByText('应用内语音通话（隐私保护）')).toBeNull()
  })
})
