import { useEffect, useRef, useState } from 'react'
import { messageOf } from '@/core/api/api'
import { isMobile } from '@/core/format/phone-number'
import { safeToast } from '@/core/toast/toast'
import { lazyPart } from '@/core/ui/lazy-part'
import { useCountdown } from '../use-countdown'
import {
  type CaptchaResult,
  isCaptchaRefused,
  requestSmsCode,
  type SmsEndpoint,
  type SmsSendAnswer,
} from './sms-request'

const loadModal = async () => (await import('./sms-verify-modal')).SmsVerifyModal
/** Apart from what several pages share, for every visitor loads that. */
const SmsVerifyModal = lazyPart(loadModal)

type Options = {
  onSent: (answer: SmsSendAnswer, phone: string) => void
  errorText?: (error: unknown) => string
}

/**
 * The way to an SMS code: captcha, request, and the seconds until the next one. One for each code
 * field; `captcha` belongs into the screen.
 */
export function useSmsCode(
  endpoint: SmsEndpoint,
  { onSent, errorText = (error) => messageOf(error, '发送失败') }: Options,
) {
  const [captchaPhone, setCaptchaPhone] = useState('')
  const [isCaptchaShown, setCaptchaShown] = useState(false)
  const [sending, setSending] = useState(false)
  const isSending = useRef(false)
  const { seconds, counting, start } = useCountdown()
  // It is there by the time the number is typed.
  useEffect(() => {
    loadModal().catch(() => {})
  }, [])

  function ask(typed: string) {
    const phone = typed.trim()
    if (!isMobile(phone)) return safeToast('error', '请输入正确的11位手机号')
    setCaptchaPhone(phone)
    setCaptchaShown(true)
  }

  async function send(captcha: CaptchaResult) {
    setCaptchaShown(false)
    // A captcha that is reported twice sends one message.
    if (isSending.current) return
    isSending.current = true
    setSending(true)
    try {
      const answer = await requestSmsCode(endpoint, captchaPhone, captcha)
      start()
      onSent(answer, captchaPhone)
    } catch (error) {
      if (isCaptchaRefused(error)) setCaptchaShown(true)
      safeToast('error', errorText(error))
    }
    isSending.current = false
    setSending(false)
  }

  const captcha = isCaptchaShown && (
    <SmsVerifyModal visible onClose={() => setCaptchaShown(false)} onVerified={send} />
  )
  return { ask, sending, seconds, counting, captcha }
}
