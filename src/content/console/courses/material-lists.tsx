import { View } from 'react-native'
import { CheckField, IconButton, Input, Line, OrderButtons } from '@/console/kit'
import { failureText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { openExternal } from '@/core/shell/open-external'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { Spinner } from '@/core/ui/spinner'
import { Tag } from '@/core/ui/status-pill'
import { getSignedUrl } from '@/device/upload/lazy-uploads'
import { FILE_SIGNS, fileKindOf } from '../../courses/video-course'
import { bytesToSize, type CourseItem, fileBaseName, mimeFriendly } from './course-item'
import type { Materials } from './use-materials'

type Props = { materials: Materials }
type ItemProps = Props & { item: CourseItem; name: string }

export function ImageGallery({ materials }: Props) {
  const pictures = materials.items.filter(({ kind }) => kind === 'image')
  if (pictures.length === 0) return <Line tone="muted">尚未添加图片</Line>
  return (
    <View className="flex-row flex-wrap gap-3">
      {pictures.map((item, at) => {
        const one = { materials, item, name: `图片 ${at + 1}` }
        return (
          <View key={item.uploadId} className="w-32 gap-1">
            <View className="h-32 overflow-hidden rounded-md">
              <SmartImage uri={item.file_url} className="flex-1" />
              {item.uploading ? (
                <View className="absolute inset-0 items-center justify-center bg-surface/70">
                  <Spinner size={20} />
                </View>
              ) : null}
              {item.is_paid_only ? (
                <View className="absolute top-1 left-1">
                  <Tag text="付费" tone="orange" />
                </View>
              ) : null}
            </View>
            <Title {...one} placeholder="图片标题" />
            <View className="flex-row">
              <IconButton
                icon="lock"
                tone={item.is_paid_only ? 'danger' : 'muted'}
                label={`${one.name} ${item.is_paid_only ? '取消付费' : '设为付费'}`}
                onPress={() => materials.toggleItemPaid(item)}
              />
              <Order {...one} />
            </View>
          </View>
        )
      })}
    </View>
  )
}

async function openFile({ file_key, file_url }: CourseItem, download: boolean) {
  const fail = (error?: unknown) =>
    void showAlert(download ? '下载失败' : '预览失败', failureText(error, '请重试'))
  // What comes with the platform has a path in place of a key, and needs no signature.
  const address = file_key.startsWith('/')
    ? file_url
    : await getSignedUrl(file_key, download).catch(fail)
  if (address) await openExternal(address, { onFail: fail })
}

export function FileList({ materials }: Props) {
  const files = materials.items.filter(({ kind }) => kind === 'file')
  if (files.length === 0) return <Line tone="muted">尚未添加附件</Line>
  return files.map((item, at) => {
    const one = { materials, item, name: `附件 ${at + 1}` }
    const title = item.title || fileBaseName(item.file_key)
    const facts = [title, bytesToSize(item.size_bytes), mimeFriendly(item.mime_type)]
    return (
      <View key={item.uploadId} className="flex-row gap-2 rounded-md border border-line p-2">
        <View className="h-8 w-7 items-center justify-center">
          <Icon {...FILE_SIGNS[fileKindOf(item)]} size={20} />
        </View>
        <View className="flex-1 gap-1">
          <Title {...one} placeholder="附件名" />
          <Line quiet lines={1}>
            {facts.filter(Boolean).join(' · ')}
          </Line>
        </View>
        <View className="flex-row pr-1">
          <IconButton
            icon="eye"
            label={`预览${one.name}`}
            disabled={item.uploading}
            onPress={() => openFile(item, false)}
          />
          <IconButton
            icon="download"
            label={`下载${one.name}`}
            disabled={item.uploading}
            onPress={() => openFile(item, true)}
          />
        </View>
        <Paid {...one} />
        <Order {...one} />
      </View>
    )
  })
}

const KIND_ICONS = { video: 'video', image: 'image', file: 'paperclip' } as const

/** Lists every item, in the order in which the course shows them. */
export function MaterialOrder({ materials }: Props) {
  if (materials.items.length === 0) return <Line tone="muted">尚未添加任何素材</Line>
  return materials.items.map((item, at) => {
    const one = { materials, item, name: `素材 ${at + 1}` }
    return (
      <View key={item.uploadId} className="flex-row items-center gap-3">
        <View className="w-5 items-end">
          <Line tone="muted">{at + 1}</Line>
        </View>
        <Icon name={KIND_ICONS[item.kind]} tone="muted" size={14} />
        <View className="flex-1">
          <Title {...one} placeholder="素材标题" />
        </View>
        <View className="w-16">{item.uploading ? <Spinner size={16} /> : <Paid {...one} />}</View>
        <Order {...one} />
      </View>
    )
  })
}

const Title = ({ materials, item, name, placeholder }: ItemProps & { placeholder: string }) => (
  <Input
    label={`${name} 的标题`}
    placeholder={placeholder}
    value={item.title}
    onChangeText={(title) => materials.updateItemTitle(item, title)}
  />
)

const Paid = ({ materials, item }: ItemProps) => (
  <CheckField
    label="付费"
    value={item.is_paid_only}
    onChange={() => materials.toggleItemPaid(item)}
  />
)

/** Moves an item. A step is one in the order of all items, whatever the neighbour is. */
function Order({ materials, item, name }: ItemProps) {
  const at = materials.items.indexOf(item)
  return (
    <OrderButtons
      name={name}
      at={at}
      total={materials.items.length}
      onMove={(step) => materials.moveItem(at, step)}
      onRemove={() => materials.removeItem(item)}
    />
  )
}
