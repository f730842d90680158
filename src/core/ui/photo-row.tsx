import { View } from 'react-native'
import { SmartImage } from './smart-image'

/** Pictures that somebody has sent along, side by side; nothing for none. */
export const PhotoRow = ({ photos, label }: { photos: readonly string[]; label: string }) =>
  photos.length > 0 && (
    <View className="flex-row flex-wrap gap-2">
      {photos.map((uri, at) => (
        <SmartImage
          key={at}
          uri={uri}
          label={`${label} ${at + 1}`}
          className="size-16 rounded-xl"
        />
      ))}
    </View>
  )
