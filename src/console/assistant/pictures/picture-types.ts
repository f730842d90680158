export interface AiImageGenConfig {
  model?: string
  size?: string
  watermark?: boolean
  enabled?: boolean
  batchSize?: number | null
  /** Key and address are those of the text model. */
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
  /** The one under way, or the last. */
  batch?: {
    running?: boolean
    planned?: number
    result?: { produced?: number; failures?: string[] }
  }
  assets?: { key: string; thumb?: string; scene: string; sha256?: string }[]
}
