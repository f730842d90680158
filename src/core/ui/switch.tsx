import { Switch as PlatformSwitch } from 'react-native'
import { colors } from './theme'

export type SwitchProps = {
  /** What is being switched on and off. */
  label: string
  value: boolean
  onChange: (value: boolean) => void
  disabled?: boolean
}

const OFF_TRACK = '#B4C2BB'

export function Switch({ label, value, onChange, disabled }: SwitchProps) {
  return (
    <PlatformSwitch
      aria-label={label}
      value={value}
      onValueChange={onChange}
      disabled={disabled}
      trackColor={{ false: OFF_TRACK, true: colors.brand }}
      thumbColor="#FFFFFF"
      ios_backgroundColor={OFF_TRACK}
    />
  )
}
