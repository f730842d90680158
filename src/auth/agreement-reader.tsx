import { useIsFocused } from 'expo-router'
import { ScrollView, View } from 'react-native'
import { versionLabel } from '@/core/format/format'
import { Entrance } from '@/core/overlay/entrance'
import { Overlay } from '@/core/overlay/overlay-host'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { useColor } from '@/core/ui/use-color'

export type AgreementProps = {
  name: string
  versionNo: string
  summary: string
  content: string
  onClose: () => void
}

export function AgreementReader({ name, versionNo, summary, content, onClose }: AgreementProps) {
  const isFocused = useIsFocused()
  const surface = useColor('surface')
  return (
    <Overlay layer="sheet" label={name} hidden={!isFocused} onClose={onClose}>
      <Entrance from="below" style={{ flex: 1 }}>
        <Screen backgroundColor={surface}>
          <View className="flex-row items-center gap-3 border-b border-line py-1 pr-2 pl-5">
            <Text role="heading" numberOfLines={1} className="flex-1 text-lead font-bold">
              {name}
            </Text>
            <Press onPress={onClose} className="justify-center px-3">
              <Text className="font-semibold text-brand">关闭</Text>
            </Press>
          </View>
          <ScrollView contentContainerClassName="gap-4 px-5 py-4">
            {versionNo ? <Text className="text-muted">版本 {versionLabel(versionNo)}</Text> : null}
            {summary ? (
              <View className="gap-1 rounded-xl bg-brand-soft p-4">
                <Text className="font-semibold text-brand">本次更新要点</Text>
                <Text>{summary}</Text>
              </View>
            ) : null}
            <Text className="leading-[26px]">{content || '暂无协议内容'}</Text>
          </ScrollView>
        </Screen>
      </Entrance>
    </Overlay>
  )
}
