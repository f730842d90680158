import { write } from '@/core/api/request'

const FACEID_API = { license: '/api/v1/face/license', verifyResult: '/api/v1/face/verify-result' }

export type FaceTrigger = 'register' | 'service_start' | 'service_end'

/** What the backend has counted for a trigger. */
export interface FaceCount {
  locked: boolean
  attempts: number
}

export interface FaceLicense {
  licenseUrl: string
  nonce: string
}

export const askForLicense = (trigger: FaceTrigger) =>
  write<FaceLicense>(FACEID_API.license, { body: { trigger }, needs: 'nonce' })

export async function reportFaceResult(body: object): Promise<FaceCount> {
  const { locked, attempts } = await write<Partial<FaceCount>>(FACEID_API.verifyResult, { body })
  return { locked: Boolean(locked), attempts: attempts ?? 0 }
}
