import { useState } from 'react'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { useSmsCode } from './use-sms-code'

type Props = {
  phone: string
  value: string
  onChangeText: (text: string) => void
  /** The second line of the toast that tells of a sent code. */
  sentNote?: string
  errorText?: (error: unknown) => string
}

/** The SMS code that confirms a real name's phone. Its button has no countdown. */
export const RealNameCode = (props: Props) => useRealNameCode(props)

/** For a form whose steps come and go: the field remembers that a code was sent. */
export function useRealNameCode({ phone, sentNote, errorText, ...field }: Props) {
  const [isSent, setSent] = useState(false)
  const sms = useSmsCode(
    { path: '/api/v1/auth/sms' },
    {
      errorText,
      onSent() {
        setSent(true)
        safeToast('success', '验证码已发送', sentNote)
      },
    },
  )
  const label = isSent ? '重新发送' : '获取验证码'
  return (
    <>
      <Field
        {...field}
        ref={sms.codeField}
        digits
        label="验证码"
        placeholder="验证码"
        maxLength={6}
        autoComplete="one-time-code"
        suffix={<Button small kind="plain" label={label} onPress={() => sms.ask(phone)} />}
      />
      {sms.captcha}
    </>
  )
}
