import { ApiError } from '@/core/api/api'
import { write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'

/** What the backend wants to see and hear in one video. */
export interface LivenessSession {
  sessionId: string
  /** The actions, in the order in which they are to be done. */
  actions?: string[]
  digitCode?: string
}

export interface LivenessVerifyResult {
  actionResults?: { passed?: boolean }[]
  /** How much the recorded face is like the one on the ID card, from 0 to 1. */
  similarity?: number
}

export interface LivenessProof {
  sessionId: string
  videoKey: string
  idCardFrontKey: string
  idCardBackKey?: string | null
  name: string
  idCardNo: string
}

export const openLivenessSession = (role: AppRole) =>
  write<LivenessSession>(`/api/v1/${role}/liveness/session`, { needs: 'sessionId' })

/** Hands a video in. Any answer is a pass: a video that does not pass is refused. */
export const verifyLiveness = (role: AppRole, proof: LivenessProof) =>
  write<LivenessVerifyResult>(`/api/v1/${role}/liveness/verify`, {
    body: { ...proof, faceFrameKey: null },
  })

/**
 * Gives the address of a prompt that is read aloud. Whoever is logged in asks here; a family is
 * refused, and hears the device's own voice.
 */
export async function synthesizePrompt(text: string) {
  return (await write<{ audioUri?: string }>('/api/v1/caregiver/tts', { body: { text } })).audioUri
}

/** Whether no further attempt can pass under this session. */
export const isSessionOver = (error: unknown) =>
  error instanceof ApiError && error.data?.code === 'LIVENESS_SESSION_EXPIRED'
