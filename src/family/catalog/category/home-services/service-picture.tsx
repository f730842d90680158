import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'

type Props = { uri?: string; className: string }

/** The picture of a service; the app's own sign where it has none. */
export function ServicePicture({ uri, className }: Props) {
  if (uri) return <SmartImage uri={uri} className={className} />
  return (
    <View className={`items-center justify-center bg-brand-soft ${className}`}>
      <View className="size-10 items-center justify-center rounded-xl bg-brand">
        <Icon name="seedling" tone="surface" size={20} />
      </View>
    </View>
  )
}
