import { View } from 'react-native'
import { IconButton } from './button'
import { Text } from './text'

type Props = {
  /** What is being counted. */
  label: string
  value: number
  onChange: (value: number) => void
  min?: number
  max?: number
}

export function Stepper({ label, value, onChange, min = 0, max = Number.MAX_SAFE_INTEGER }: Props) {
  return (
    <View className="flex-row">
      <View className="flex-row items-center rounded-full bg-brand-soft">
        <IconButton
          icon="minus"
          tone="brand"
          label={`减少${label}`}
          disabled={value <= min}
          onPress={() => onChange(value - 1)}
        />
        <Text
          aria-label={`${label} ${value}`}
          aria-live="polite"
          className="min-w-8 text-center text-lead font-semibold"
        >
          {value}
        </Text>
        <IconButton
          icon="plus"
          tone="brand"
          label={`增加${label}`}
          disabled={value >= max}
          onPress={() => onChange(value + 1)}
        />
      </View>
    </View>
  )
}
