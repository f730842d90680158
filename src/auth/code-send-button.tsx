import { isMobile } from '@/core/format/phone-number'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'

type Props = {
  /** The number that a code goes to. The button waits until it is a mobile one. */
  phone?: string
  /** Seconds until the next code may be asked for. */
  countdown: number
  sending: boolean
  label?: string
  onPress: () => void
}

/** Asks for an SMS code from the end of the code's field. */
export function CodeSendButton({
  phone,
  countdown,
  sending,
  label = '获取验证码',
  onPress,
}: Props) {
  const isOff = countdown > 0 || (phone !== undefined && !isMobile(phone))
  const text = countdown > 0 ? `${countdown}s 后重发` : label
  return (
    <Press
      label={text}
      busy={sending}
      disabled={isOff}
      onPress={onPress}
      className="min-w-24 items-end justify-center"
    >
      {sending ? (
        <Spinner size={16} />
      ) : (
        <Text className={`font-semibold ${isOff ? 'text-muted' : 'text-brand'}`}>{text}</Text>
      )}
    </Press>
  )
}
