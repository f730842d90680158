import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Text } from '@/core/ui/text'
import { BackButton } from '@/session/back-button'

type Props = { title: string; action?: { label: string; onPress: () => void } }

/** Stays above a list of the family's own records. */
export function AccountHeader({ title, action }: Props) {
  return (
    <View className="min-h-16 flex-row items-center gap-3 px-4">
      <View>
        <BackButton />
      </View>
      <Text role="heading" numberOfLines={1} className="flex-1 text-title font-bold">
        {title}
      </Text>
      {action ? <Button small label={action.label} onPress={action.onPress} /> : null}
    </View>
  )
}
