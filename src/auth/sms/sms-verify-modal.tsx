import type { CaptchaResult } from './sms-request'

type Props = {
  visible: boolean
  onClose: () => void
  onVerified: (result: CaptchaResult) => void
  defaultMode?: CaptchaResult['mode']
  title?: string
}

export function SmsVerifyModal({ visible }: Props) {
  return visible ? null : null
}
