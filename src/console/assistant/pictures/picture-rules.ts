import { entryIn, safeArray } from '@/core/format/safe'
import type { AiImageGenConfig, AiImageTestResult } from './picture-types'

const USUAL_SIZE = '2K'
const USUAL_COUNT = 4

export const imageForm = (config: AiImageGenConfig) => ({
  version: config.version,
  model: config.model ?? '',
  size: config.size || USUAL_SIZE,
  watermark: Boolean(config.watermark),
  enabled: Boolean(config.enabled),
  batchSize: String(config.batchSize ?? USUAL_COUNT),
})

export type ImageForm = ReturnType<typeof imageForm>

export const countOf = (digits: string) => Number(digits) || USUAL_COUNT

export const imageBody = (values: ImageForm) => ({
  ...values,
  model: values.model.trim(),
  size: values.size.trim(),
  batchSize: countOf(values.batchSize),
})

export function sizesOf({ models }: AiImageGenConfig, model: string) {
  const sizes = safeArray(safeArray(models).find(({ id }) => id === model)?.sizes)
  return sizes.length > 0 ? sizes : [USUAL_SIZE]
}

export const endpointOf = (baseUrl?: string) =>
  baseUrl ? `${baseUrl.replace(/\/+$/, '')}/images/generations` : '未配置 Base URL'

const IMAGE_TEST_STATUS = {
  valid: { text: '生图成功', tone: 'success' },
  disabled: { text: '生图开关已停用', tone: 'muted' },
  auth_failed: { text: '鉴权失败（Key 无效或被拒）', tone: 'danger' },
  quota_exhausted: { text: '额度耗尽', tone: 'warning' },
  error: { text: '调用异常', tone: 'warning' },
} as const

export const testStatusOf = (status?: string) =>
  entryIn(IMAGE_TEST_STATUS, status) ?? IMAGE_TEST_STATUS.error

export const testFacts = ({ model, size, latencyMs, b64Length }: AiImageTestResult) =>
  [
    model && `模型：${model}`,
    size && `尺寸：${size}`,
    `耗时：${latencyMs ?? 0} ms`,
    b64Length && `返回 ${b64Length} 字符`,
  ]
    .filter(Boolean)
    .join(' · ')

export const quotaLabel = (status: string) =>
  entryIn({ normal: '正常', invalid: '鉴权失败', exhausted: '额度耗尽' }, status) ?? '异常'

export const failuresText = (failures: string[]) =>
  `失败 ${failures.length} 张：${failures.slice(0, 3).join('；')}${failures.length > 3 ? '…' : ''}`
