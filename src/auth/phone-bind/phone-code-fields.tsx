import { apiErrorText } from '@/core/api/api'
import { isMobile } from '@/core/format/phone-number'
import { safeToast } from '@/core/toast/toast'
import { Field } from '@/core/ui/field'
import { CodeSendButton } from '../code-send-button'
import { useSmsCode } from '../sms/use-sms-code'

/** A number and the code that was sent to it. */
export type ProvenPhone = { phone: string; code: string }

export const isComplete = ({ phone, code }: ProvenPhone) => isMobile(phone) && code.length === 6

type Props = {
  scene: 'bind' | 'change_old' | 'change_new'
  label: string
  placeholder: string
  codePlaceholder: string
  value: ProvenPhone
  onChange: (value: ProvenPhone) => void
}

export function PhoneCodeFields({
  scene,
  label,
  placeholder,
  codePlaceholder,
  value,
  onChange,
}: Props) {
  const sms = useSmsCode(
    { path: '/api/v1/sms/send', scene },
    { onSent: () => safeToast('success', '验证码已发送'), errorText: apiErrorText },
  )
  return (
    <>
      <Field
        label={label}
        placeholder={placeholder}
        value={value.phone}
        onChangeText={(phone) => onChange({ ...value, phone })}
        digits
        maxLength={11}
        inputMode="tel"
      />
      <Field
        ref={sms.codeField}
        label="验证码"
        aria-label={codePlaceholder}
        placeholder={codePlaceholder}
        value={value.code}
        onChangeText={(code) => onChange({ ...value, code })}
        digits
        maxLength={6}
        suffix={
          <CodeSendButton
            phone={value.phone}
            countdown={sms.seconds}
            sending={sms.sending}
            onPress={() => sms.ask(value.phone)}
          />
        }
      />
      {sms.captcha}
    </>
  )
}
