import { View } from 'react-native'
import { Button, Inline, Thumbnails, tellUploadFailed } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { type MediaCaptureFile, uploadMediaCapture } from '@/device/upload/media-upload'
import { pickMaterials } from '@/device/upload/pick-materials'

type Props = {
  label: string
  /** The words on the button while there is no picture. */
  addLabel: string
  size: { width: number; height: number }
  value: string | undefined
  onChange: (address: string) => void
  onUploading: (isOn: boolean) => void
}

/** The picture of an item, a JPEG or PNG from the device's library. */
export function AdPicture({ label, addLabel, size, value, onChange, onUploading }: Props) {
  function send(file: MediaCaptureFile) {
    onUploading(true)
    return uploadMediaCapture(file).finally(() => onUploading(false))
  }
  const upload = useAction(send, {
    reload: false,
    done: { title: '上传成功', text: '图片已上传' },
    failed: '上传失败',
    onDone: ({ url }) => onChange(url),
  })
  async function pick() {
    const picked = await pickMaterials('image').catch(tellUploadFailed)
    const file = picked === 'denied' ? undefined : picked?.[0]
    if (!file) return
    const fileName = file.fileName || 'image.jpg'
    if (!/\.(jpe?g|png)$/i.test(fileName)) return showAlert('格式不支持', '仅支持 jpg/png 格式')
    await upload.run({ uri: file.uri, fileName, mimeType: file.mimeType || 'image/jpeg' })
  }
  return (
    <View className="flex-row flex-wrap items-end gap-2">
      {value ? <Thumbnails label={label} uris={[value]} {...size} /> : null}
      <Inline>
        <Button
          label={value ? '已上传，点击替换' : addLabel}
          busy={upload.isBusy}
          busyLabel="上传中…"
          onPress={pick}
        />
        {value ? <Button kind="danger" label="删除" onPress={() => onChange('')} /> : null}
      </Inline>
    </View>
  )
}
