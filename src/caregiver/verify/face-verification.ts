import { ApiError, failureText } from '@/core/api/api'
import { FACEID_MAX_FAIL_ATTEMPTS } from '@/core/limits'
import {
  askForLicense,
  type FaceCount,
  type FaceLicense,
  type FaceTrigger,
  reportFaceResult,
} from './face-requests'

const FACEID_DETECT_MODE = 'LIVE_DETECT'

/** The service that really looks at the face. */
export interface FaceIdAdapter {
  startFaceVerify(
    licenseUrl: string,
    mode: string,
  ): Promise<{ passed: boolean; reason?: string; verifyId?: string }>
}

interface FaceVerifyOutcome extends FaceCount {
  result: 'passed' | 'failed' | 'skipped'
  reason?: string
}

const UNCOUNTED: FaceCount = { locked: false, attempts: 0 }

let adapter: FaceIdAdapter | undefined

/** Installs the provider of a build that brings one. No check passes without one. */
export function setFaceIdAdapter(provider: FaceIdAdapter) {
  adapter = provider
}

/**
 * One face check; `targetId` is the order of a service. It fails only when the provider or the
 * report of its result does.
 */
export async function runFaceVerification(
  trigger: FaceTrigger,
  targetId?: number,
): Promise<FaceVerifyOutcome> {
  const report = (found: object) => reportFaceResult({ trigger, targetId, ...found })

  let license: FaceLicense
  try {
    license = await askForLicense(trigger)
  } catch (error) {
    if (error instanceof ApiError && error.status === 423) {
      return {
        result: 'failed',
        reason: 'locked',
        locked: true,
        attempts: FACEID_MAX_FAIL_ATTEMPTS,
      }
    }
    const reason = failureText(error, 'license_unavailable')
    const skipped = { result: 'skipped', reason } as const
    return { ...skipped, ...(await report(skipped).catch(() => UNCOUNTED)) }
  }

  if (!adapter) {
    return { result: 'failed', reason: '人脸核身服务未就绪，请稍后重试或联系管理员', ...UNCOUNTED }
  }
  const { licenseUrl, nonce } = license
  const { passed, reason, verifyId } = await adapter.startFaceVerify(licenseUrl, FACEID_DETECT_MODE)
  const result = passed ? 'passed' : 'failed'
  return { result, reason, ...(await report({ result, reason, nonce, verifyId })) }
}
