import { useQuery } from '@tanstack/react-query'
import { View } from 'react-native'
import { dialPhone } from '@/core/shell/open-external'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { supportPhones } from '@/support/support-phones'

/** Whom to call when a visit is to be cancelled sooner than staff answer. */
export function UrgentPhones({ cityId }: { cityId?: number }) {
  const { city = [], hq = [] } = useQuery(supportPhones(cityId)).data ?? {}
  if (city.length + hq.length === 0) return null
  const lines = [
    ...city.map((line) => ({ ...line, icon: 'phone' as const, label: line.label || '城市客服' })),
    ...hq.map((line) => ({ ...line, icon: 'headset' as const, label: line.label || '总部客服' })),
  ]
  return (
    <View className="rounded-xl bg-warning-soft px-3 py-2">
      <Text className="text-warning">如需紧急取消，可致电客服</Text>
      {lines.map(({ id, phone, label, icon }) => (
        <Press
          key={icon + id}
          label={`拨打 ${phone}（${label}）`}
          onPress={() => dialPhone(phone)}
          className="flex-row items-center gap-2"
        >
          <Icon name={icon} tone="warning" size={14} />
          <Text className="font-semibold text-warning">
            {phone}（{label}）
          </Text>
        </Press>
      ))}
    </View>
  )
}
