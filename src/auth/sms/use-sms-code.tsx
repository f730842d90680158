import { useEffect, useRef, useState } from 'react'
import { Platform, type TextInput } from 'react-native'
import { failureText } from '@/core/api/api'
import { isMobile } from '@/core/format/phone-number'
import { useAction } from '@/core/query/use-action'
import { safeToast } from '@/core/toast/toast'
import { lazyPart } from '@/core/ui/lazy-part'
import { useCountdown } from '@/core/use-countdown'
import {
  type CaptchaResult,
  isCaptchaRefused,
  requestSmsCode,
  type SmsEndpoint,
  type SmsSendAnswer,
} from './sms-requests'

const loadModal = async () => (await import('./sms-verify-modal')).SmsVerifyModal
/** Loaded apart from what several pages share, for every visitor loads that. */
const SmsVerifyModal = lazyPart(loadModal)

type Options = {
  onSent: (answer: SmsSendAnswer, phone: string) => void
  onFailed?: () => void
  errorText?: (error: unknown) => string
}

/**
 * The way to an SMS code: captcha, request, and the seconds until the next one. One for each code
 * field, which takes `codeField` as its ref; `captcha` belongs into the screen.
 */
export function useSmsCode(
  endpoint: SmsEndpoint,
  { onSent, onFailed, errorText = failureText }: Options,
) {
  const [captchaPhone, setCaptchaPhone] = useState('')
  const [isCaptchaShown, setCaptchaShown] = useState(false)
  const { seconds, counting, start } = useCountdown()
  const codeField = useRef<TextInput>(null)
  // The captcha's script loads early, to be there by the time the number is typed.
  useEffect(() => {
    loadModal().catch(() => {})
  }, [])

  function ask(typed: string) {
    const phone = typed.trim()
    if (!isMobile(phone)) return safeToast('error', '请输入正确的11位手机号')
    setCaptchaPhone(phone)
    setCaptchaShown(true)
  }

  const request = useAction(
    (proof: CaptchaResult) => requestSmsCode(endpoint, captchaPhone, proof),
    {
      reload: false,
      failed(error) {
        onFailed?.()
        if (isCaptchaRefused(error)) setCaptchaShown(true)
        return errorText(error)
      },
      onDone(answer) {
        start()
        onSent(answer, captchaPhone)
        // The button that was pressed is off now, and browsers take the focus from it.
        if (Platform.OS === 'web') codeField.current?.focus()
      },
    },
  )

  function send(proof: CaptchaResult) {
    setCaptchaShown(false)
    void request.run(proof)
  }

  const captcha = isCaptchaShown && (
    <SmsVerifyModal visible onClose={() => setCaptchaShown(false)} onVerified={send} />
  )
  return { ask, sending: request.isBusy, seconds, counting, codeField, captcha }
}
