import { View } from 'react-native'
import type { StatusEntry } from '@/core/status/status'
import { Text } from './text'
import { useTone } from './use-tone'

/** Shows a status. A code without an entry shows as it is, on grey. */
export function StatusPill({ status }: { status: StatusEntry | string }) {
  const { text, ...look }: StatusEntry =
    typeof status === 'string' ? { text: status, tone: 'neutral' } : status
  const { color, bg } = useTone(look)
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

/** Says one thing about a service or a package: smaller and quieter than a status. */
export function Tag({ text, ...look }: StatusEntry) {
  const { color, bg } = useTone(look)
  return (
    <View className="shrink rounded-md px-1.5" style={{ backgroundColor: bg }}>
      <Text numberOfLines={1} className="text-caption" style={{ color }}>
        {text}
      </Text>
    </View>
  )
}
