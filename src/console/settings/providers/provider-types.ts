import type { Versioned } from '@/core/api/api'

export interface LocationServiceConfig extends Versioned {
  /** The key, masked. */
  key?: string
  enabled?: boolean
  quotaNotice?: string
  quotaStatus?: string
  quotaRawError?: string
  poiEnabled?: boolean
  poiQuotaStatus?: string
  poiQuotaRawError?: string
}

export interface LocationProbeResult {
  conclusion?: string
  rawError?: string
  poiConclusion?: string
  poiRawError?: string
}

export interface OcrServiceConfig extends Versioned {
  provider?: string
  enabled?: boolean
  /** The id, masked, as the key is. */
  secretId?: string
  secretKey?: string
  region?: string
  quotaStatus?: string
  quotaNotice?: string
  quotaRawError?: string
  lastProbedAt?: string
  lastUsedAt?: string
  lastRecognitionResult?: { ok: boolean; code?: string } | null
}

export interface OcrProbeResult {
  conclusion?: string
  rawError?: string
}

export interface OcrUsageReport {
  /** The sums of all days. `successRate` is a fraction of 1. */
  totals?: { total?: number; successRate?: number; avgLatencyMs?: number }
  failCodes?: { code: string; count: number }[]
  daily?: { day: string; provider: string; total: number; success: number; fail: number }[]
}
