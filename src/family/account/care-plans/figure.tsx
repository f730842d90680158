import { View } from 'react-native'
import { Text } from '@/core/ui/text'

type Props = {
  value: number | string
  unit?: string
  caption: string
  /** Keeps the figure whole, and leaves it to its neighbours to wrap on a narrow phone. */
  whole?: boolean
}

export function Figure({ value, unit, caption, whole }: Props) {
  return (
    <View className={`items-center ${whole ? 'shrink-0' : 'shrink'}`}>
      <Text className="text-title font-bold text-brand">
        {value}
        {unit ? <Text className="text-small font-normal text-muted">{unit}</Text> : null}
      </Text>
      <Text className="text-center text-small text-muted">{caption}</Text>
    </View>
  )
}
