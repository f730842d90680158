import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'

/** The small picture of a resource or a course, or an icon in its place. */
export function CoverTile({ uri, icon }: { uri: string | null | undefined; icon: IconName }) {
  return (
    <View className="h-16 w-28 items-center justify-center overflow-hidden rounded-md bg-brand-soft">
      {uri ? (
        <SmartImage uri={uri} className="size-full" />
      ) : (
        <Icon name={icon} tone="brand" size={22} />
      )}
    </View>
  )
}
