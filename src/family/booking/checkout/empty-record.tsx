import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Chevron } from '@/core/ui/row'
import { Skeleton } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'

type Props = { icon: IconName; text: string; onPress: () => void }

/** The way to a record that the booking needs and the family has not got yet. */
export function EmptyRecord({ icon, text, onPress }: Props) {
  return (
    <Card onPress={onPress} label={text}>
      <View className="min-h-10 flex-row items-center gap-3">
        <View className="h-10 w-10 items-center justify-center rounded-full bg-brand-soft">
          <Icon name={icon} tone="brand" size={16} />
        </View>
        <Text className="flex-1 font-semibold text-brand">{text}</Text>
        <Chevron />
      </View>
    </Card>
  )
}

export const RecordSkeleton = () => <Skeleton className="h-18 w-full" />
