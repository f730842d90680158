import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'

type Props = { uri: string; name: string; onRemove: () => void }

/** A photo that the family adds to what it writes, with a button that takes it out again. */
export function PhotoTile({ uri, name, onRemove }: Props) {
  return (
    <View className="size-20">
      <SmartImage uri={uri} label={name} className="size-20 rounded-xl" />
      <View className="absolute -top-2 -right-2">
        <Press label={`移除${name}`} reach={10} onPress={onRemove}>
          <View className="size-6 items-center justify-center rounded-full bg-ink">
            <Icon name="xmark" tone="surface" size={12} />
          </View>
        </Press>
      </View>
    </View>
  )
}
