import { parseNumber } from '@/console/kit'
import type { AiAssistantConfig } from '../assistant-types'

export const RETENTION_OPTIONS = [
  { key: 7, label: '7 天（默认）' },
  { key: 30, label: '30 天' },
  { key: 0, label: '长期保留' },
]

export const formOfConfig = (config: AiAssistantConfig) => ({
  version: config.version,
  provider: config.provider || 'doubao',
  model: config.model ?? '',
  baseUrl: config.baseUrl ?? '',
  /** The new key; undefined while the stored one is left alone. */
  apiKey: undefined as string | undefined,
  enabled: !!config.enabled,
  retentionDays: RETENTION_OPTIONS.find(({ key }) => key === config.retentionDays)?.key ?? 7,
  temperature: String(config.temperature ?? 0.7),
  maxTokens: String(config.maxTokens ?? 1024),
  topK: String(config.topK ?? 4),
  timeoutMs: String(config.timeoutMs ?? 30_000),
})

export type AiConfigValues = ReturnType<typeof formOfConfig>

/** What is no number travels as null, and the backend names the field. */
const numberOf = (text: string) => parseNumber(text) ?? 0

export const configBody = (values: AiConfigValues) => ({
  version: values.version,
  provider: values.provider,
  model: values.model.trim(),
  baseUrl: values.baseUrl.trim(),
  enabled: values.enabled,
  retentionDays: values.retentionDays,
  temperature: numberOf(values.temperature),
  maxTokens: numberOf(values.maxTokens),
  topK: numberOf(values.topK),
  timeoutMs: numberOf(values.timeoutMs),
  apiKey: values.apiKey?.trim(),
})
