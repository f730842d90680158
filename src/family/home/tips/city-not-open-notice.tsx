import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

/** Stands above a catalogue list that shows what is offered elsewhere. */
export const CityNotOpenNotice = () => (
  <View
    role="alert"
    className="flex-row gap-3 rounded-2xl border border-warning-line bg-warning-soft px-4 py-3"
  >
    <View className="pt-0.5">
      <Icon name="triangle-exclamation" tone="warning" size={18} />
    </View>
    <View className="flex-1">
      <Text className="font-semibold text-warning">当前城市暂未开通服务</Text>
      <Text className="text-warning">以下为全国通用服务展示（可浏览，暂不能下单）。</Text>
    </View>
  </View>
)
