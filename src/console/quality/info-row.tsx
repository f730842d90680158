import { View } from 'react-native'
import { Line } from '@/console/kit'

/** A grey label beside its value. */
export function InfoRow({ label, value }: { label: string; value?: string }) {
  return (
    <View className="flex-row gap-4">
      <View className="w-20">
        <Line tone="muted">{label}</Line>
      </View>
      <Line>{value || '-'}</Line>
    </View>
  )
}
