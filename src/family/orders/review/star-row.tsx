import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { palette } from '@/core/ui/theme'

const STARS = [1, 2, 3, 4, 5]
const colorOf = (star: number, value: number) => (star <= value ? palette.star : undefined)

type Props = {
  /** Says what gets the stars. */
  label: string
  /** How many stars there are; 0 for none yet. */
  value: number
  onChange: (star: number) => void
  size?: number
}

export function StarRow({ label, value, onChange, size = 32 }: Props) {
  return (
    <View role="radiogroup" aria-label={label} className="flex-row">
      {STARS.map((star) => (
        <Press
          key={star}
          role="radio"
          label={`${label} ${star} 星`}
          aria-checked={star === value}
          onPress={() => onChange(star)}
          className="items-center justify-center"
        >
          <Icon name="star" tone="faint" color={colorOf(star, value)} size={size} />
        </Press>
      ))}
    </View>
  )
}
