import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { useTone } from '@/core/ui/use-tone'
import type { SubBackendPreset } from './presets'

/** A preset's icon, in its colour. */
export function PresetMark({ preset: { icon, tone } }: { preset: SubBackendPreset }) {
  const { bg } = useTone({ tone })
  return (
    <View
      className="h-9 w-9 items-center justify-center rounded-md"
      style={{ backgroundColor: bg }}
    >
      <Icon name={icon} tone={tone} size={16} />
    </View>
  )
}
