import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Sheet } from '@/core/ui/sheet'
import { Text } from '@/core/ui/text'
import { SupportPhones } from '@/support/hotlines/hotlines'

type Props = { visible: boolean; onClose: () => void; onSupport: () => void }

export function HelpDialog({ visible, onClose, onSupport }: Props) {
  return (
    <Sheet visible={visible} title="登录遇到问题？" onClose={onClose}>
      <View className="gap-5 px-5 pt-2">
        <View className="flex-row items-center gap-4">
          <View className="size-14 items-center justify-center rounded-full bg-brand-soft">
            <Icon name="headset" tone="brand" size={26} />
          </View>
          <Text className="flex-1">
            可致电晴禾乐居客服热线，或前往个人中心「联系客服」获取一对一帮助。
          </Text>
        </View>
        <SupportPhones cityId={null} />
        <View className="gap-3">
          <Button label="联系客服" onPress={onSupport} />
          <Button label="知道了" kind="soft" onPress={onClose} />
        </View>
      </View>
    </Sheet>
  )
}
