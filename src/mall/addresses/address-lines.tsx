import { View } from 'react-native'
import { joinAddress } from '@/core/format/address'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { MallAddress } from './mall-address'

export function AddressLines({ address, isShort }: { address: MallAddress; isShort?: boolean }) {
  return (
    <View className="min-w-0 flex-1 gap-1">
      <View className="flex-row flex-wrap items-center gap-x-2">
        <Text className="text-lead font-semibold">{address.contact_name}</Text>
        <Text className="text-muted">{address.contact_phone}</Text>
        {address.is_default && <Tag text="默认" tone="success" />}
      </View>
      <Text numberOfLines={isShort ? 1 : undefined}>{joinAddress(address)}</Text>
    </View>
  )
}
