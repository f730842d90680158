import { Press, type PressProps } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

const ON = { brand: 'border-brand bg-brand', danger: 'border-danger bg-danger' }

type Props = Pick<PressProps, 'onPress' | 'disabled' | 'testID'> & {
  label: string
  isOn: boolean
  tone: keyof typeof ON
}

/** One of several, where the choice may be bad news. */
export function Choice({ label, isOn, tone, ...press }: Props) {
  const look = isOn ? ON[tone] : 'border-edge bg-surface'
  return (
    <Press
      role="radio"
      label={label}
      aria-checked={isOn}
      className={`items-center justify-center rounded-full border px-4 ${look}`}
      {...press}
    >
      <Text className={isOn ? 'font-semibold text-surface' : ''}>{label}</Text>
    </Press>
  )
}
