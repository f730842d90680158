import type { Versioned } from '@/core/api/api'

export interface AiImageGenConfig extends Versioned {
  model?: string
  size?: string
  watermark?: boolean
  enabled?: boolean
  batchSize?: number | null
  /** The mask of the text model's key: both models share the key and the address. */
  keyMasked?: string
  keySource?: string
  baseUrl?: string
  models?: { id: string; label: string; sizes?: string[] }[]
  quotaStatus?: string
  quotaNotice?: string
  quotaRawError?: string
  lastProbedAt?: string
}

export interface AiImageTestResult {
  status?: string
  message?: string
  latencyMs?: number
  model?: string
  size?: string
  /** The length of the picture as Base64 text. */
  b64Length?: number
}

export interface CaptchaAssetPool {
  total?: number
  scenes?: { scene: string; count: number }[]
  latestGeneratedAt?: string
  /** The batch under way, or the last one. */
  batch?: {
    running?: boolean
    planned?: number
    result?: { produced?: number; failures?: string[] }
  }
  assets?: { key: string; thumb?: string; scene: string; sha256?: string }[]
}
