import { createBackend } from '@backend/backend'
import { players, spoken } from '@test/phone'
import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import { buildLivenessSpeechTexts } from './liveness-actions'
import { speakLiveness, speakLivenessSerial, stopLivenessSpeech } from './liveness-speech'

let backend: ReturnType<typeof createBackend>
let requests: number
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms)

beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] })
  backend = createBackend()
  requests = 0
  globalThis.fetch = (input, init) => {
    requests++
    return backend.fetch(new Request(input, init))
  }
  setAuthToken(backend.levers.signIn({ role: 'caregiver', phone: '13800000101' }).token)
  markAuthHydrated()
})
afterEach(() => stopLivenessSpeech())

test('a queued prompt waits for the end of the one before and a pause; a text is made once', async () => {
  const body = { audioUri: 'http://localhost/voice.wav' }
  backend.levers.planFault({ path: '/api/v1/caregiver/tts', status: 200, body })
  void speakLivenessSerial('请眨眨眼')
  const second = speakLivenessSerial('请眨眨眼')
  await pass(100)
  const [first] = players
  first!.change({ didJustFinish: true })
  await pass(1900)
  expect(players[0]).toBe(first)
  await pass(200)
  expect(players[0]).not.toBe(first)
  // This player never reports its end.
  await pass(32_000)
  await second
  expect(requests).toBe(1)
})

test('without the backend the phone speaks, and a voice without an end holds nobody', async () => {
  backend.levers.planFault({ path: '/api/v1/caregiver/tts', status: 403 })
  const onDone = jest.fn()
  expect(await speakLiveness('请张张嘴', { onDone })).toBe(true)
  expect(spoken).toEqual(['请张张嘴'])
  await pass(30_000)
  expect(onDone).toHaveBeenCalledTimes(1)
})

test('after a stop nothing is heard that was still on its way', async () => {
  backend.levers.planFault({ path: '/api/v1/caregiver/tts', delay: 500 })
  void speakLivenessSerial('很好')
  void speakLivenessSerial('请再来一次')
  await pass(100)
  stopLivenessSpeech()
  await pass(5000)
  expect([players, spoken]).toEqual([[], []])
})

test('the texts of a check', () => {
  expect(buildLivenessSpeechTexts(['nod', 'nod_head', 'constructor'], '0815').slice(0, 4)).toEqual([
    '活体核身，请依次完成以下动作：请上下点头，请上下点头，constructor，并念出口令0 8 1 5',
    '请上下点头',
    'constructor',
    '请清晰念出口令：0 8 1 5',
  ])
  expect(buildLivenessSpeechTexts([], '0815')).toHaveLength(9)
})
