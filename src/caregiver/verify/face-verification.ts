import { ApiError, api, refusalText } from '@/core/api/api'

const FACEID_API = { license: '/api/v1/face/license', verifyResult: '/api/v1/face/verify-result' }
const FACEID_DETECT_MODE = 'LIVE_DETECT'
/** The failures after which the backend locks a trigger. */
const FACEID_MAX_FAIL_ATTEMPTS = 3

export type FaceTrigger = 'register' | 'service_start' | 'service_end'

/** Whoever really looks at the face. */
export interface FaceIdAdapter {
  startFaceVerify(
    licenseUrl: string,
    mode: string,
  ): Promise<{ passed: boolean; reason?: string; verifyId?: string }>
}

/** What the backend has counted for a trigger. */
export interface FaceCount {
  locked: boolean
  attempts: number
}

interface FaceVerifyOutcome extends FaceCount {
  result: 'passed' | 'failed' | 'skipped'
  reason?: string
}

export interface FaceLicense {
  licenseUrl: string
  nonce: string
}

const UNCOUNTED: FaceCount = { locked: false, attempts: 0 }

let adapter: FaceIdAdapter | undefined

/** For a build that brings a provider; without one no check passes. */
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
  async function report(found: object): Promise<FaceCount> {
    const body = { trigger, targetId, ...found }
    const count = await api<FaceCount | null>(FACEID_API.verifyResult, { method: 'POST', body })
    return { locked: Boolean(count?.locked), attempts: count?.attempts ?? 0 }
  }

  let license: FaceLicense
  try {
    license = await api<FaceLicense>(FACEID_API.license, { method: 'POST', body: { trigger } })
  } catch (error) {
    if (error instanceof ApiError && error.status === 423) {
      return {
        result: 'failed',
        reason: 'locked',
        locked: true,
        attempts: FACEID_MAX_FAIL_ATTEMPTS,
      }
    }
    const reason = refusalText(error, 'license_unavailable')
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
