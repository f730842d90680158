import { View } from 'react-native'
import { useAction } from '@/core/query/use-action'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Switch } from '@/core/ui/switch'
import { Text } from '@/core/ui/text'
import { allowSound } from '@/device/sound/sound'
import { primeSpeechOnce } from '@/device/speech/local-speech'
import { speakNewOrderText } from '../announcer/announcer'
import { chooseVoiceSetting, useVoiceSetting } from '../announcer/voice-setting'

const SAMPLE = '您有一笔新订单，居家照护，请及时查看'

function speakSample() {
  allowSound()
  primeSpeechOnce()
  return speakNewOrderText(SAMPLE, { force: true })
}

export function VoiceCard() {
  const isOn = useVoiceSetting()
  const tryOut = useAction(speakSample, { reload: false })

  return (
    <Card>
      <View className="-mt-2 flex-row items-center gap-3">
        <Text role="heading" className="flex-1 text-lead font-bold">
          新订单语音播报
        </Text>
        <Button
          small
          kind="soft"
          icon="volume-high"
          label="试听"
          busy={tryOut.isBusy}
          onPress={() => tryOut.run()}
        />
        <Switch label="新订单语音播报" value={isOn} onChange={chooseVoiceSetting} />
      </View>
      <Text className="text-caption text-muted">在线听单时新订单自动语音提醒，可试听效果</Text>
    </Card>
  )
}
