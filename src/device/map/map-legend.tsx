import { View } from 'react-native'
import { Text } from '@/core/ui/text'

/** What the colours of the pins stand for. */
export function MapLegend({ entries }: { entries: { label: string; color: string }[] }) {
  return (
    <View className="flex-row flex-wrap justify-center gap-x-4 gap-y-1">
      {entries.map(({ label, color }) => (
        <View key={color} className="flex-row items-center gap-1.5">
          <View className="h-2.5 w-2.5 rounded-full" style={{ backgroundColor: color }} />
          <Text className="text-caption text-muted">{label}</Text>
        </View>
      ))}
    </View>
  )
}
