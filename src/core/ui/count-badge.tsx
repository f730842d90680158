import { View } from 'react-native'
import { Text } from './text'

/** What waits behind an icon, at its upper right. The button's label has to name the number too. */
export function CountBadge({ count }: { count: number }) {
  if (!(count > 0)) return null
  return (
    <View className="absolute -top-2 left-3 h-[18px] min-w-[18px] items-center rounded-full bg-danger px-1">
      <Text className="text-small font-semibold text-surface tabular-nums">
        {count > 99 ? '99+' : count}
      </Text>
    </View>
  )
}
