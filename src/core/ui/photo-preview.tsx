import { View } from 'react-native'
import { Entrance } from '@/core/overlay/entrance'
import { Overlay } from '@/core/overlay/overlay-host'
import { Press } from './press'
import { SmartImage } from './smart-image'
import { Text } from './text'

/** Shows one photo over the whole screen. */
export function PhotoPreview({ uri, onClose }: { uri: string; onClose: () => void }) {
  return (
    <Overlay layer="sheet" label="照片预览" onClose={onClose}>
      <Entrance from="faded" style={{ flex: 1 }}>
        <Press
          label="关闭预览"
          onPress={onClose}
          className="flex-1 items-center justify-center gap-4 bg-black/92"
        >
          <View className="h-[72%] w-full">
            <SmartImage uri={uri} contentFit="contain" label="现场照片" className="flex-1" />
          </View>
          <Text className="text-white">点击任意位置关闭预览</Text>
        </Press>
      </Entrance>
    </Overlay>
  )
}
