import type { ReactNode } from 'react'
import { View } from 'react-native'
import { useMeantPress } from '../overlay/meant-press'
import { Icon } from './icon/icon'
import { Press } from './press'
import { Text } from './text'

type Props = {
  checked: boolean
  onChange: (checked: boolean) => void
  /** What is being agreed to, for screen readers. */
  label: string
  /** The text beside the box; links inside it open without ticking. Without it the label shows. */
  children?: ReactNode
  disabled?: boolean
}

export function Checkbox({ checked, onChange, label, children, disabled }: Props) {
  const toggle = () => onChange(!checked)
  const pressText = useMeantPress(toggle, label)
  return (
    <View className="flex-row items-start">
      <Press
        role="checkbox"
        label={label}
        aria-checked={checked}
        disabled={disabled}
        onPress={toggle}
        // The text begins inside the area that a finger needs.
        className={`-mr-3 justify-center ${disabled ? 'opacity-45' : ''}`}
      >
        <View
          className={`h-5.5 w-5.5 items-center justify-center rounded-md border-2 ${
            checked ? 'border-brand bg-brand' : 'border-muted bg-surface'
          }`}
        >
          {checked ? <Icon name="check" tone="surface" size={12} /> : null}
        </View>
      </Press>
      {/* The first line stands level with the box. */}
      <Text className="flex-1 py-[11px]" onPress={disabled ? undefined : pressText}>
        {children ?? label}
      </Text>
    </View>
  )
}
