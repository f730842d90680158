import { freshAddress } from '@/core/api/sign-anew'
import { safeToast } from '@/core/toast/toast'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { useRecordings } from '@/device/sound/use-recordings'

/** Lists what was recorded during a service, to be listened to. */
export function RecordingRows({ recordings }: { recordings: { name: string; url: string }[] }) {
  const { playing, toggleRecording } = useRecordings(() =>
    safeToast('error', '录音播放失败，请稍后重试'),
  )
  return recordings.map(({ name, url }, at) => (
    <Press
      key={name}
      onPress={() => void toggleRecording(at, () => freshAddress(url))}
      className="flex-row items-center gap-2.5 rounded-xl bg-page px-3"
    >
      <Icon name={at === playing ? 'pause' : 'circle-play'} tone="brand" size={18} />
      <Text className="flex-1">{name}</Text>
      <Text className="text-caption text-muted">{at === playing ? '播放中…' : '点击播放'}</Text>
    </Press>
  ))
}
