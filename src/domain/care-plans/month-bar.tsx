import { View } from 'react-native'
import { IconButton } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { shiftMonth } from './plan-month'

type Props = { month: string; onChange: (month: string) => void }

export function MonthBar({ month, onChange }: Props) {
  const move = (months: number) => () => onChange(shiftMonth(month, months))
  return (
    <View className="flex-row items-center justify-between rounded-2xl bg-surface p-1">
      <IconButton icon="chevron-left" label="上个月" tone="brand" onPress={move(-1)} />
      <View className="flex-row items-center gap-2">
        <Icon name="calendar" tone="brand" />
        <Text aria-live="polite" className="text-lead font-bold">
          {month}
        </Text>
      </View>
      <IconButton icon="chevron-right" label="下个月" tone="brand" onPress={move(1)} />
    </View>
  )
}
