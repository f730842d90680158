import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Line } from '@/console/kit'

type Props = { label: string; value?: string; children?: ReactNode }

/** A grey label beside its value, and what leads on from there. */
export function InfoRow({ label, value, children }: Props) {
  return (
    <View className="flex-row items-baseline gap-4">
      <View className="w-20">
        <Line tone="muted">{label}</Line>
      </View>
      <Line>{value || '-'}</Line>
      {children}
    </View>
  )
}
