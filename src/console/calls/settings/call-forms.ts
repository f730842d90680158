import { entryIn } from '@/core/format/safe'
import type { PrivacyNumberConfig, VoiceCallConfig } from '../call-types'

/** What a secret's field holds while the stored secret is left alone. */
const UNTOUCHED = undefined as string | undefined

/** What is sent of a secret's field. An emptied one sends nothing: these forms erase no secret. */
const secretToSend = (typed?: string) => typed?.trim() || undefined

const USUAL_LIFETIME = 7200

export const voiceForm = (saved: VoiceCallConfig) => ({
  version: saved.version,
  enabled: Boolean(saved.enabled),
  recordingEnabled: Boolean(saved.recordingEnabled),
  sdkAppId: String(saved.sdkAppId || ''),
  roomExpireSec: String(saved.roomExpireSec ?? USUAL_LIFETIME),
  devMockRoomId: String(saved.devMockRoomId ?? 100_001),
  bucket: saved.recordingCos?.bucket ?? '',
  region: saved.recordingCos?.region ?? '',
  appId: String(saved.recordingCos?.appId || ''),
  secretKey: UNTOUCHED,
  apiSecretId: UNTOUCHED,
  apiSecretKey: UNTOUCHED,
})

export type VoiceForm = ReturnType<typeof voiceForm>

export const voiceBody = (values: VoiceForm): VoiceCallConfig => ({
  version: values.version,
  enabled: values.enabled,
  recordingEnabled: values.recordingEnabled,
  sdkAppId: Number(values.sdkAppId),
  roomExpireSec: Number(values.roomExpireSec) || USUAL_LIFETIME,
  devMockRoomId: Number(values.devMockRoomId),
  recordingCos: {
    bucket: values.bucket.trim(),
    region: values.region.trim(),
    appId: Number(values.appId),
  },
  secretKey: secretToSend(values.secretKey),
  apiSecretId: secretToSend(values.apiSecretId),
  apiSecretKey: secretToSend(values.apiSecretKey),
})

export const canEnableVoice = (values: VoiceForm, saved: VoiceCallConfig) =>
  Boolean(values.sdkAppId && (values.secretKey ?? saved.secretKey))

type Banner = { tone: 'success' | 'warning'; text: string }

const ready = (text: string): Banner => ({ tone: 'success', text })
const unready = (text: string): Banner => ({ tone: 'warning', text })

export function serviceBanner(values: VoiceForm, saved: VoiceCallConfig) {
  if (!values.enabled) {
    return unready('服务停用或未配置：客户端通话按钮显示「服务待配置」并禁用（主流程不受影响）。')
  }
  return canEnableVoice(values, saved)
    ? ready('真实 TRTC 通道就绪：确定护理员后家属/护理员可发起应用内语音通话。')
    : unready('已启用但凭证不全：保存时将校验失败，请补齐 SDKAppID 与 SecretKey。')
}

export function recordingBanner(values: VoiceForm, saved: VoiceCallConfig) {
  if (!values.recordingEnabled) {
    return unready(
      '录音开关关闭：不发起云端录制，recording_url 恒 null（通话界面不显示录音告知）。',
    )
  }
  const { apiSecretId = saved.apiSecretId, apiSecretKey = saved.apiSecretKey } = values
  const channel = [apiSecretId, apiSecretKey, values.bucket, values.region, values.appId]
  return canEnableVoice(values, saved) && channel.every(Boolean)
    ? ready('云端录制通道就绪：接通即自动混流录制，通话界面将显示「本次通话将被录音」。')
    : unready(
        '录音开关已开但录制通道不全：接通后录音将标记「生成失败」。请补齐 API 密钥与 COS 桶，并确认已在控制台开通云端录制。',
      )
}

export const callbackAddress = ({ recordingCallbackToken: token }: VoiceCallConfig) =>
  token ? `/api/v1/call/recording-callback?token=${token}` : '（保存后自动生成）'

const PROBE_STATUS = {
  valid: { text: '可用', tone: 'success' },
  auth_failed: { text: '鉴权失败', tone: 'danger' },
  not_configured: { text: '未配置', tone: 'muted' },
} as const

export const probeStatusOf = (status?: string) =>
  entryIn(PROBE_STATUS, status) ?? ({ text: '测试异常', tone: 'muted' } as const)

export const privacyForm = (saved: PrivacyNumberConfig) => ({
  version: saved.version,
  enabled: Boolean(saved.enabled),
  provider: saved.provider === 'huawei' ? 'huawei' : 'mock',
  app_endpoint: saved.app_endpoint ?? '',
  area_code: saved.area_code ?? '',
  record_enabled: Boolean(saved.record_enabled),
  cos_bucket: saved.cos_bucket ?? '',
  cos_dir: saved.cos_dir ?? '',
  app_key: UNTOUCHED,
  app_secret: UNTOUCHED,
})

export type PrivacyForm = ReturnType<typeof privacyForm>

export const privacyBody = (values: PrivacyForm): PrivacyNumberConfig => ({
  ...values,
  app_endpoint: values.app_endpoint.trim(),
  area_code: values.area_code.trim(),
  cos_bucket: values.cos_bucket.trim(),
  cos_dir: values.cos_dir.trim(),
  app_key: secretToSend(values.app_key),
  app_secret: secretToSend(values.app_secret),
})

export function canEnableLine(values: PrivacyForm, saved: PrivacyNumberConfig) {
  const { provider, app_key = saved.app_key, app_secret = saved.app_secret, app_endpoint } = values
  return provider !== 'huawei' || Boolean(app_key && app_secret && app_endpoint)
}

export function lineBanner(
  isOn: boolean,
  { effectiveProvider, fallbackNote }: PrivacyNumberConfig,
) {
  if (!isOn) {
    return unready(
      '隐私号服务未启用：客户端「一键拨号」按钮置灰显示「线路未开通」，不跳系统拨号盘。',
    )
  }
  if (effectiveProvider === 'huawei') {
    return ready('实际生效线路：华为云 AXB（真实代呼，中间号互隐双方真实号码）。')
  }
  const note = fallbackNote ? `（${fallbackNote}）` : ''
  return unready(`实际生效线路：mock 联调${note}——仅联调占位，非真实外呼，请勿将其视为可拨通线路。`)
}
