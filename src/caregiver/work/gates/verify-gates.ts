import { ApiError } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import type { SafeRouter } from '@/core/router/safe-router'
import { scheduleVerifyRetry, type VerifyRetry } from './verify-retry'

/** The body of an accept or start that is refused for want of a verification. */
interface VerifyGateError {
  code: 'NOT_VERIFIED' | 'LIVENESS_RECHECK_REQUIRED' | 'FACE_GATE_REQUIRED'
  message?: string
  faceGate?: { validHours?: number }
}

const gateOf = (error: unknown, code: VerifyGateError['code']) =>
  error instanceof ApiError && error.data?.code === code
    ? (error.data as unknown as VerifyGateError)
    : undefined

function ask(title: string, text: string, button: string, onPress: () => void) {
  Alert.alert(title, text, [
    { text: '取消', style: 'cancel' },
    { text: button, onPress },
  ])
  return true
}

function alertIfNotVerified(error: unknown, go: () => void, actionWord: string) {
  if (!gateOf(error, 'NOT_VERIFIED')) return false
  return ask('需要实名认证', `认证通过后即可正常${actionWord}，现在去认证？`, '去认证', go)
}

function alertIfLivenessRecheck(error: unknown, go: () => void) {
  const gate = gateOf(error, 'LIVENESS_RECHECK_REQUIRED')
  if (!gate) return false
  const text = gate.message || '完成活体复检后才能继续接单，现在去认证？'
  return ask('需要活体认证', text, '去活体认证', go)
}

function alertIfFaceGateRequired(error: unknown, go: () => void) {
  const gate = gateOf(error, 'FACE_GATE_REQUIRED')
  if (!gate) return false
  const hours = gate.faceGate?.validHours
  const relief = hours == null ? '' : `核身通过后 ${hours} 小时内接单/开始服务免重复核身。`
  const text = `${gate.message || '请先完成人脸核身再接单'}。${relief}现在去完成人脸核身？`
  return ask('请先完成人脸核身', text, '去核身', go)
}

type Gate = 'face' | 'real-name' | 'liveness'

/** Shows the way to the verification that a refusal asks for; false when it asks for none of `gates`. */
export function offerVerification(
  error: unknown,
  router: SafeRouter,
  refused: VerifyRetry,
  gates: readonly Gate[] = ['face', 'real-name', 'liveness'],
): boolean {
  const offers = {
    face: () =>
      alertIfFaceGateRequired(error, () => {
        scheduleVerifyRetry(refused)
        router.push('/caregiver/face-verify')
      }),
    'real-name': () => alertIfNotVerified(error, () => router.push('/caregiver/verify'), '接单'),
    liveness: () => alertIfLivenessRecheck(error, () => router.push('/caregiver/liveness-recheck')),
  }
  return gates.some((gate) => offers[gate]())
}
