import type { Versioned } from '@/core/api/api'
import type { CallRecord } from '@/support/calls/call-record'

/** How calls over the internet are set up. The three secrets come masked. */
export interface VoiceCallConfig extends Versioned {
  sdkAppId?: number
  secretKey?: string
  enabled?: boolean
  recordingEnabled?: boolean
  /** How long a call's signed credential holds. */
  roomExpireSec?: number
  devMockRoomId?: number
  apiSecretId?: string
  apiSecretKey?: string
  recordingCos?: { bucket?: string; region?: string; appId?: number }
  recordingCallbackToken?: string
}

export interface PrivacyNumberConfig extends Versioned {
  enabled?: boolean
  provider?: string
  app_key?: string
  app_secret?: string
  app_endpoint?: string
  area_code?: string
  record_enabled?: boolean
  cos_bucket?: string
  cos_dir?: string
  /** The line that carries the calls, whichever `provider` is chosen. */
  effectiveProvider?: string
  fallbackNote?: string
}

export interface RecordingProbeResult {
  status?: string
  message?: string
  errorCode?: string | null
}

/** A recorded call. Each channel counts its own, so a call is known by channel and id. */
export interface CallRecordingItem
  extends Omit<CallRecord, 'hasRecording' | 'recording' | 'duration'> {
  channel: string
  orderId: number
  orderNo?: string
  roomId?: number
  xNumber?: string
  provider?: string
  /** In seconds. */
  duration?: number | null
  recording: string
  /** Tells that there is a file, and no more: its address is asked for each time. */
  recordingUrl?: string
  recordingFailReason?: string
  /** In milliseconds. */
  recordingDuration?: number
}

export interface ServiceRecordingItem {
  id: number
  orderId: number
  orderNo?: string
  caregiverName: string
  durationSec?: number
  uploadedAt?: string
  hasFile: boolean
}
