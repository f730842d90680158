import { ApiError, answered, api } from '@/core/api/api'
import { getDeviceId } from '@/device/device-id'

/** The proof of a passed captcha: an SMS request takes it once. */
export type CaptchaResult =
  { mode: 'slider'; captchaId: string } | { mode: 'image'; captchaId: string; captcha: string }

export interface SmsSendAnswer {
  /** The code itself, from a backend outside production. */
  devCode?: string
  /** The console login that follows must carry name and ID number. */
  needCard?: boolean
  needOnboard?: boolean
}

/** Where a code is asked for, and for what. */
export type SmsEndpoint =
  | { path: '/api/v1/sms/send'; scene: 'login' | 'reset' | 'bind' | 'change_old' | 'change_new' }
  | { path: '/api/v1/auth/sms' | '/api/v1/auth/admin-sms-send' }

export async function requestSmsCode(
  { path, ...scene }: SmsEndpoint,
  phone: string,
  { mode, ...proof }: CaptchaResult,
): Promise<SmsSendAnswer> {
  const deviceId = await getDeviceId()
  const body = { phone, ...scene, captchaType: mode, ...proof, deviceId }
  const answer = await api<SmsSendAnswer | null>(path, {
    method: 'POST',
    body,
  })
  // Such as the login page of a hotel's network: no code is on its way.
  return answered(answer)
}

export const isCaptchaRefused = (error: unknown) =>
  error instanceof ApiError && error.status === 400 && error.data?.code === 'SMS_CAPTCHA_INVALID'
