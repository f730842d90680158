import { useIsFocused } from 'expo-router'
import { View } from 'react-native'
import { Entrance } from '@/core/overlay/entrance'
import { Overlay } from '@/core/overlay/overlay-host'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'

const TITLE = '套餐业务说明'

const POINTS = [
  '组合套餐将多项服务打包，一次预约完成全部项目，价格更优惠。',
  '标注【支持包月】的套餐可选择按月订购，包月金额一次性支付，按每次工单服务完成逐次结算。',
  '套餐价格为城市本地实际售价，以下单时页面展示为准。',
  '套餐下单不可勾选额外外部服务；各套餐的适用人群与注意事项请查看详情页。',
]

/** How packages are bought, in a card over the list. */
export function PackagesHelp({ onClose }: { onClose: () => void }) {
  const isFocused = useIsFocused()
  return (
    <Overlay layer="sheet" label={TITLE} hidden={!isFocused} onClose={onClose}>
      <Entrance
        from="faded"
        style={{
          flex: 1,
          alignItems: 'center',
          justifyContent: 'center',
          padding: 24,
          backgroundColor: palette.scrim,
        }}
      >
        <View className="w-full max-w-[360px] gap-4 rounded-2xl bg-surface p-5">
          <Text role="heading" className="text-center text-lead font-bold">
            {TITLE}
          </Text>
          {POINTS.map((point) => (
            <View key={point} className="flex-row gap-2.5">
              <View className="pt-1">
                <Icon name="circle-check" tone="brand" size={15} />
              </View>
              <Text className="flex-1">{point}</Text>
            </View>
          ))}
          <Button label="我知道了" onPress={onClose} />
        </View>
      </Entrance>
    </Overlay>
  )
}
PackagesHelp.screenRole = 'layer' as const
