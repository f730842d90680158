import { queryOptions } from '@tanstack/react-query'
import { read, write } from '@/core/api/request'
import type { CaregiverMe } from '../work/caregiver-me'

const FACEID_API = {
  license: '/api/v1/face/license',
  verifyResult: '/api/v1/face/verify-result',
  status: '/api/v1/face/status',
}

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

export const faceStatus = (trigger: string) =>
  queryOptions({
    queryKey: ['face-status', trigger],
    queryFn: () => read<Partial<FaceCount>>(FACEID_API.status, { query: { trigger } }),
    select: ({ attempts, locked }) => ({ failedAttempts: Number(attempts) || 0, locked: !!locked }),
    gcTime: 0,
  })

/**
 * The caregiver's record, read once for each check: neither an older answer nor a newer one may
 * decide about it.
 */
export const caregiverAtFaceCheck = () =>
  queryOptions({
    queryKey: ['caregiver-at-face-check'],
    queryFn: () => read<CaregiverMe>('/api/v1/caregiver/me'),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  })
