import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'

const LOOKS = {
  quiet: { box: 'border border-brand bg-surface', text: 'text-brand', spinner: 'brand' },
  orange: { box: 'bg-orange', text: 'text-surface', spinner: 'surface' },
} as const

type Props = {
  text: string
  label?: string
  look: keyof typeof LOOKS
  /** Whether the button can be pressed. It is grey until then. */
  ready: boolean
  busy: boolean
  onPress: () => void
}

export function FormButton({ text, label = text, look, ready, busy, onPress }: Props) {
  const { box, text: color, spinner } = LOOKS[look]
  return (
    <Press label={label} disabled={!ready && !busy} busy={busy} onPress={onPress}>
      <View
        className={`h-12 items-center justify-center rounded-full ${ready ? box : 'border border-edge bg-page'}`}
      >
        {busy ? (
          <Spinner tone={ready ? spinner : 'muted'} />
        ) : (
          <Text className={`text-lead font-semibold ${ready ? color : 'text-muted'}`}>{text}</Text>
        )}
      </View>
    </Press>
  )
}
