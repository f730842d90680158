import { timeAs } from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import type { LocationProbeResult, OcrProbeResult } from './provider-types'

type States = Record<string, StatusEntry>

const STATES = {
  normal: { text: '正常', tone: 'success' },
  invalid: { text: 'Key 无效', tone: 'danger' },
  unconfigured: { text: '未配置', tone: 'muted' },
  error: { text: '探测异常', tone: 'warning' },
} as const satisfies States

/** Words a state: one of those that every provider has, or of these. */
const stateAmong =
  (own: States, missing: StatusEntry = STATES.unconfigured) =>
  (state?: string): StatusEntry =>
    state ? (entryIn<StatusEntry>({ ...STATES, ...own }, state) ?? STATES.error) : missing

export const geocodingState = stateAmong({
  exhausted: { text: '已耗尽（日配额打满）', tone: 'warning' },
})

export const placeSearchState = stateAmong({
  not_configured: { text: '未开通（请开通「地点检索 PlaceSearch」）', tone: 'warning' },
  exhausted: { text: '配额已耗尽（请为地点检索充值）', tone: 'warning' },
})

export const ocrState = stateAmong(
  {
    exhausted: { text: '额度已用尽', tone: 'warning' },
    not_configured: { text: '未开通该产品', tone: 'muted' },
  },
  { text: '未探测', tone: 'neutral' },
)

const UNREACHABLE = '探测异常：请检查服务器外网连通性'

const GEOCODING_CONCLUSIONS = {
  success: '成功：Key 可用，逆地址解析正常',
  quota_exhausted: 'Key 配额已耗尽：请升级配额或更换 Key（控制台→位置服务→配额管理）',
  key_invalid:
    'Key 无效：请核对 Key 是否正确、是否已开通 WebService API（控制台→位置服务→Key 管理）',
  unconfigured: '未配置：请先填写并保存腾讯位置服务 Key（控制台→位置服务→Key 管理）',
  error: UNREACHABLE,
}

const PLACE_CONCLUSIONS = {
  success: '成功：地点检索（周边/关键词）可用',
  not_configured:
    '未开通：请到控制台开通「地点检索 PlaceSearch」（与逆地址解析为独立产品/独立配额）',
  exhausted: '配额耗尽：请到控制台为地点检索充值/升配',
  invalid: 'Key 无效：Key 未授权地点检索产品权限',
  unconfigured: '未配置：Key 为空，无法探测',
  error: UNREACHABLE,
}

/**
 * The outcomes of a probe. Here "not_configured" means missing credentials; among the states, a
 * product not opened.
 */
const OCR_CONCLUSIONS = {
  success: '成功：识别服务可用',
  quota_exhausted: '额度不足：额度已用尽，请充值或购买资源包',
  not_configured: '未配置：请先填写并保存识别服务凭证',
  not_opened: '未开通：该服务商未开通对应识别产品，请前往控制台开通',
  key_invalid: 'Key 无效：请核对 SecretId / SecretKey 是否正确',
  auth_failed: '认证失败：大模型凭证校验未通过，请核对 AI 接入配置',
  error: UNREACHABLE,
}

const concluded = (table: Record<string, string>, conclusion?: string) =>
  entryIn(table, conclusion) ?? '未知结果'

const inBrackets = (text?: string) => (text ? `（${text}）` : '')

export const locationProbeText = (probe: LocationProbeResult) =>
  `逆地址解析：${concluded(GEOCODING_CONCLUSIONS, probe.conclusion)}${inBrackets(probe.rawError)}\n` +
  `地点检索：${concluded(PLACE_CONCLUSIONS, probe.poiConclusion)}${inBrackets(probe.poiRawError)}`

export const ocrProbeText = ({ conclusion, rawError }: OcrProbeResult) =>
  concluded(OCR_CONCLUSIONS, conclusion) + (rawError ? `\n错误摘要：${rawError}` : '')

const FAIL_CODES = {
  OCR_NOT_CONFIGURED: '识别服务待配置',
  OCR_QUOTA_EXCEEDED: '额度已用尽',
  OCR_PROVIDER_AUTH_ERROR: '服务商认证失败',
  OCR_PROVIDER_ERROR: '服务商异常',
  OCR_IMAGE_BLUR: '图片模糊',
  INVALID_IMAGE_KEY: '图片地址无效',
  OCR_NO_FIELD: '未识别到有效字段',
  ID_NUMBER_INVALID: '身份证号无效',
  MISSING_IMAGE: '缺少图片',
}

export const failLabel = (code = '') => entryIn(FAIL_CODES, code) ?? code

export const formatTime = (time?: string) => timeAs('YYYY-MM-DD HH:mm:ss', time, time || '—')
