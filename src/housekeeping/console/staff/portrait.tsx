import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'

export function Portrait({ uri }: { uri?: string | null }) {
  if (uri) return <SmartImage uri={uri} className="h-20 w-20 rounded-md" />
  return (
    <View className="h-20 w-20 items-center justify-center rounded-md bg-muted-soft">
      <Icon name="user" tone="muted" size={28} />
    </View>
  )
}
