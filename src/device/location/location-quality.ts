import { read } from '@/core/api/request'

export type LocationQualityConfig = {
  /** How coarse a fix may be. Hand it to the sampler as `maxAcceptableAccuracy`. */
  maxAcceptableAccuracyM: number
  minSamples: number
}

type Answer = { max_acceptable_accuracy_m?: unknown; min_samples?: unknown }

let config: Promise<LocationQualityConfig> | null = null

/** The server's thresholds, asked once in a run. Never fails. */
export function getLocationQualityConfig(): Promise<LocationQualityConfig> {
  config ??= read<Answer>('/api/v1/meta/location-quality', { noRetry: true }).then(toConfig, () =>
    toConfig({}),
  )
  return config
}

const toConfig = (answer: Answer): LocationQualityConfig => ({
  maxAcceptableAccuracyM: positive(answer.max_acceptable_accuracy_m) ?? 100,
  minSamples: Math.min(3, Math.max(1, Math.round(positive(answer.min_samples) ?? 2))),
})

const positive = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : null
