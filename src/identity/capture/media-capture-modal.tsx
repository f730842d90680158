import { View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { Button } from '@/core/ui/button'
import { Sheet } from '@/core/ui/sheet'
import { LoadingView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import type { MediaCaptureFile } from '@/device/upload/media-upload'
import { type MediaKind, type MediaSource, pickMedia } from './pick-media'

type Props = {
  visible: boolean
  mode: MediaKind
  title?: string
  /** Whether nothing counts that was recorded before. */
  liveOnly?: boolean
  /** Whether the caller is still at work on the last file. */
  busy?: boolean
  /** Called with the file. The sheet stays open until the caller closes it. */
  onResult: (file: MediaCaptureFile) => void
  onClose: () => void
}

/** Takes one photo or one short video, from the camera or the album. */
export function MediaCaptureModal({ visible, title, ...props }: Props) {
  const isVideo = props.mode === 'video'
  return (
    <Sheet
      visible={visible}
      title={title || (isVideo ? '录制视频' : '拍照')}
      onClose={props.onClose}
    >
      {props.busy ? (
        <LoadingView text="上传中…" />
      ) : (
        <Choices {...props} isVideo={isVideo} subject={isVideo ? undefined : title} />
      )}
    </Sheet>
  )
}

type ChoicesProps = Pick<Props, 'liveOnly' | 'onResult' | 'onClose'> & {
  isVideo: boolean
  subject?: string
}

function Choices({ isVideo, subject, liveOnly = false, onResult, onClose }: ChoicesProps) {
  const shoot = (source: MediaSource) => pickMedia(source, isVideo ? 'video' : 'image', subject)
  const pick = useAction(shoot, {
    reload: false,
    failed: { title: '采集失败', text: '请重试' },
    onDone(file, source) {
      if (file === 'denied') {
        const text = source === 'library' ? '请授予相册权限' : '请授予相机/麦克风权限'
        void showAlert('需要权限', text)
      } else if (file) onResult(file)
      else onClose()
    },
  })

  return (
    <View className="gap-3 px-5 pt-2">
      {isVideo ? (
        <Text className="text-muted">请对着镜头完成动作并念出口令，录制不超过 6 秒</Text>
      ) : null}
      <Button
        label={isVideo ? '拍摄/录制' : '拍照'}
        icon={isVideo ? 'video' : 'camera'}
        busy={pick.input === 'camera'}
        disabled={pick.isBusy}
        onPress={() => pick.run('camera')}
      />
      {liveOnly ? (
        <Text className="text-center text-muted">活体认证须实时采集，不支持相册上传</Text>
      ) : (
        <Button
          kind="soft"
          label="从相册选择"
          icon="image"
          busy={pick.input === 'library'}
          disabled={pick.isBusy}
          onPress={() => pick.run('library')}
        />
      )}
      <Button kind="plain" label="取消" disabled={pick.isBusy} onPress={onClose} />
    </View>
  )
}
