import { View } from 'react-native'
import type { StatusEntry } from '@/core/status/status'
import { Text } from './text'

/** A code without an entry shows as it is, on grey. */
export function StatusPill({ status }: { status: StatusEntry | string }) {
  const { text, color, bg } =
    typeof status === 'string' ? { text: status, color: '#374151', bg: '#E5E7EB' } : status
  return (
    // A row of its own keeps the pill as wide as its text wherever it is put.
    <View className="flex-row">
      <View className="rounded-full px-2.5 py-0.5" style={{ backgroundColor: bg }}>
        <Text numberOfLines={1} className="text-caption font-semibold" style={{ color }}>
          {text}
        </Text>
      </View>
    </View>
  )
}
