import type { ComponentProps, ReactNode } from 'react'
import { View } from 'react-native'
import { Line } from './line'

type Props = { label: string; tone?: ComponentProps<typeof Line>['tone']; children: ReactNode }

/** One line of a record: its label on the left; a text, or a pill or button, on the right. */
export function FactRow({ label, tone, children }: Props) {
  return (
    <View className="flex-row items-center justify-between gap-4">
      <View>
        <Line tone="muted">{label}</Line>
      </View>
      {typeof children === 'object' ? children : <Line tone={tone}>{children ?? '-'}</Line>}
    </View>
  )
}
