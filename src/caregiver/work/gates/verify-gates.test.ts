import { ApiError } from '@/core/api/api'
import { dismissActiveDialog, getDialogState } from '@/core/dialogs/dialog-bus'
import type { SafeRouter } from '@/core/router/safe-router'
import { offerVerification } from './verify-gates'
import { consumeVerifyRetry, notifyVerifyPassed, scheduleVerifyRetry } from './verify-retry'

const push = jest.fn()
const router = { push } as unknown as SafeRouter
const refused = { action: 'accept', orderId: 5 } as const
const FACE = { code: 'FACE_GATE_REQUIRED' }

const answer = (text: string) =>
  getDialogState()!
    .actions!.find((action) => action.text === text)!
    .onPress?.()

beforeEach(() => {
  dismissActiveDialog()
  consumeVerifyRetry()
})

test.each([
  [{ code: 'NOT_VERIFIED' }, '认证通过后即可正常接单，现在去认证？', '去认证', '/caregiver/verify'],
  [
    { code: 'LIVENESS_RECHECK_REQUIRED' },
    '完成活体复检后才能继续接单，现在去认证？',
    '去活体认证',
    '/caregiver/liveness-recheck',
  ],
  [FACE, '请先完成人脸核身再接单。现在去完成人脸核身？', '去核身', '/caregiver/face-verify'],
  [
    { ...FACE, message: '核身已过期', faceGate: { validHours: 8 } },
    '核身已过期。核身通过后 8 小时内接单/开始服务免重复核身。现在去完成人脸核身？',
    '去核身',
    '/caregiver/face-verify',
  ],
])('the refusal %j shows the way', (body, text, button, path) => {
  expect(offerVerification(new ApiError(403, body), router, refused)).toBe(true)
  expect(getDialogState()?.content).toBe(text)
  answer(button)
  expect(push).toHaveBeenLastCalledWith(path)
})

test.each([
  [Object.assign(new Error(), { data: FACE })],
  [new ApiError(409, null)],
  [new ApiError(403, { code: 'NOT_VERIFIED' })],
])('%j is left to a caller that knows only the face check', (error) => {
  expect(offerVerification(error, router, refused, ['face'])).toBe(false)
  expect(getDialogState()).toBeNull()
})

test.each([
  ['去核身', refused],
  ['取消', undefined],
])('after %s a passed check releases %j, once', (button, retry) => {
  offerVerification(new ApiError(403, FACE), router, refused)
  answer(button)
  notifyVerifyPassed()
  expect([consumeVerifyRetry(), consumeVerifyRetry()]).toEqual([retry, undefined])
})

test('a pass counts only for the action that waited when it came', () => {
  scheduleVerifyRetry(refused)
  notifyVerifyPassed()
  scheduleVerifyRetry({ action: 'start', orderId: 4 })
  expect(consumeVerifyRetry()).toBeUndefined()
  notifyVerifyPassed()
  expect(consumeVerifyRetry()).toBeUndefined()
})
