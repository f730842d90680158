import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { FormGroup } from '../form-group'
import { MOST_PHOTOS } from './profile-form'

type Props = {
  photos: string[]
  isUploading: boolean
  onAdd: () => void
  onChange: (photos: string[]) => void
}

export const SitePhotos = ({ photos, isUploading, onAdd, onChange }: Props) => (
  <FormGroup small title="现场照片（最多 3 张，便于服务人员提前了解情况）">
    <View className="mt-1 flex-row gap-2">
      {photos.map((uri, at) => (
        <View key={uri} className="size-22 items-end">
          <SmartImage
            uri={uri}
            label={`现场照片 ${at + 1}`}
            className="absolute inset-0 rounded-xl"
          />
          <Press
            label={`移除第 ${at + 1} 张照片`}
            onPress={() => onChange(photos.filter((one) => one !== uri))}
            className="items-end p-1"
          >
            <View className="size-6 items-center justify-center rounded-full bg-ink/70">
              <Icon name="xmark" tone="surface" size={12} />
            </View>
          </Press>
        </View>
      ))}
      {photos.length < MOST_PHOTOS && (
        <Press
          label={`添加现场照片，${photos.length}/${MOST_PHOTOS}`}
          busy={isUploading}
          onPress={onAdd}
          className="size-22 items-center justify-center gap-1 rounded-xl border border-dashed border-edge bg-page"
        >
          {isUploading ? <Spinner /> : <Icon name="camera" tone="muted" size={20} />}
          <Text className="text-caption text-muted">{`${photos.length}/${MOST_PHOTOS}`}</Text>
        </Press>
      )}
    </View>
  </FormGroup>
)
