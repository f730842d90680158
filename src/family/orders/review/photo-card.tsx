import { View } from 'react-native'
import { MOST_REVIEW_PHOTOS } from '@/core/limits'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { PhotoTile } from '../photo-tile'
import type { useReviewPhotos } from './use-review-photos'

type Props = Omit<ReturnType<typeof useReviewPhotos>, 'arrived'>

export function PhotoCard({ photos, isUploading, addPhotos, removePhoto }: Props) {
  return (
    <Card className="gap-3">
      <Text role="heading" className="text-lead font-bold">
        实拍图片（{photos.length}/{MOST_REVIEW_PHOTOS}）
      </Text>
      <View className="flex-row flex-wrap gap-3">
        {photos.map((uri, at) => (
          <PhotoTile
            key={uri}
            uri={uri}
            name={`图片 ${at + 1}`}
            onRemove={() => removePhoto(uri)}
          />
        ))}
        {photos.length < MOST_REVIEW_PHOTOS ? (
          <Press
            label="添加图片"
            busy={isUploading}
            onPress={() => void addPhotos()}
            className="size-20 items-center justify-center rounded-xl border border-dashed border-edge bg-page"
          >
            {isUploading ? <Spinner size={20} /> : <Icon name="camera" tone="muted" size={22} />}
          </Press>
        ) : null}
      </View>
    </Card>
  )
}
