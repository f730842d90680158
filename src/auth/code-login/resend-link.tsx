import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

type Props = { seconds: number; text: string; onPress: () => void }

/** Asks for a code from inside its field, or counts down to when it can. */
export function ResendLink({ seconds, text, onPress }: Props) {
  if (seconds > 0) return <Text className="px-1 text-muted">{seconds}s</Text>
  return (
    <Press onPress={onPress} className="justify-center px-1">
      <Text className="font-semibold text-brand">{text}</Text>
    </Press>
  )
}
