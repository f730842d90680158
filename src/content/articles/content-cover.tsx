import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'

/** The square picture of a row, or a sign in its place. */
export function ContentCover({ uri, icon = 'newspaper' }: { uri?: string; icon?: IconName }) {
  if (uri) return <SmartImage uri={uri} className="size-25 rounded-xl" />
  return (
    <View className="size-25 items-center justify-center rounded-xl bg-brand-soft">
      <Icon name={icon} tone="brand" size={26} />
    </View>
  )
}
