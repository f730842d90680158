import { View } from 'react-native'
import { Text } from '@/core/ui/text'

type Props = { value: number | string; unit?: string; caption: string }

export function Figure({ value, unit, caption }: Props) {
  return (
    <View className="shrink items-center">
      <Text className="text-title font-bold text-brand">
        {value}
        {unit ? <Text className="text-small font-normal text-muted">{unit}</Text> : null}
      </Text>
      <Text className="text-center text-small text-muted">{caption}</Text>
    </View>
  )
}
