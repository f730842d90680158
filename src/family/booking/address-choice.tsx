import { View } from 'react-native'
import { joinAddress } from '@/core/format/address'
import { Button } from '@/core/ui/button'
import { ChoiceBox } from '@/core/ui/choice-box'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { ServiceAddress } from '@/domain/elders/service-address'

type Props = {
  addresses: readonly ServiceAddress[]
  value: number | null | undefined
  onChange: (addressId: number) => void
  /** Called from an address where no caregiver comes. */
  onEdit?: () => void
  withAreaName?: boolean
}

/** Where the caregiver comes to: one of the family's addresses that are served. */
export function AddressChoice({ addresses, value, onChange, onEdit, withAreaName }: Props) {
  return (
    <View role="radiogroup" aria-label="服务地址" className="gap-2.5">
      {addresses.map((address) => {
        const isChosen = address.id === value
        const text = joinAddress(address, { withAreaName })
        const lines = (
          <View className="min-w-0 flex-1 gap-0.5">
            <Text className="font-semibold">
              {address.contact_name} {address.contact_phone}
            </Text>
            <Text className="text-muted">{text}</Text>
          </View>
        )
        return address.area_id ? (
          <ChoiceBox
            key={address.id}
            label={`${address.contact_name}，${text}`}
            isChosen={isChosen}
            onPress={() => onChange(address.id)}
            className="flex-row items-center gap-3 p-3.5"
          >
            {lines}
            {isChosen ? <Icon name="circle-check" tone="brand" size={20} /> : null}
          </ChoiceBox>
        ) : (
          <View key={address.id} className="gap-2 rounded-2xl bg-surface p-3.5">
            <View className="flex-row opacity-55">{lines}</View>
            <View className="flex-row items-center gap-3">
              <Text className="flex-1 text-danger">该地址暂未绑定服务片区，暂不支持上门</Text>
              {onEdit ? <Button small kind="soft" label="去编辑" onPress={onEdit} /> : null}
            </View>
          </View>
        )
      })}
    </View>
  )
}
