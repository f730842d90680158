import { View } from 'react-native'
import { Icon } from './icon/icon'
import { palette } from './theme'

export function ShownStars({ value }: { value: number }) {
  return (
    <View role="img" aria-label={`${value} 星`} className="flex-row gap-1">
      {[1, 2, 3, 4, 5].map((star) => (
        <Icon
          key={star}
          name="star"
          tone="faint"
          color={star <= value ? palette.star : undefined}
        />
      ))}
    </View>
  )
}
