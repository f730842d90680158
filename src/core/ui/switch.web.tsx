import { View } from 'react-native'
import { Press } from './press'
import type { SwitchProps } from './switch'

/** A switch like the phones' own; the platform's version for browsers is small and hard to see. */
export function Switch({ label, value, onChange, disabled }: SwitchProps) {
  return (
    <Press
      role="switch"
      label={label}
      aria-checked={value}
      disabled={disabled}
      onPress={() => onChange(!value)}
      reach={8}
      className={disabled ? 'opacity-45' : ''}
    >
      <View
        className={`h-7 w-12 rounded-full p-0.5 transition-colors ${
          value ? 'bg-brand' : 'bg-faint'
        }`}
      >
        <View
          className={`h-6 w-6 rounded-full bg-white shadow-sm transition-transform ${
            value ? 'translate-x-5' : ''
          }`}
        />
      </View>
    </Press>
  )
}
