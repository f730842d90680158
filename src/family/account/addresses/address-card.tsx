import { View } from 'react-native'
import { dedupRegionParts, stripAddressRegionPrefix } from '@/core/format/address'
import { Button, IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Text } from '@/core/ui/text'
import type { ServiceAddress } from '@/domain/elders/service-address'

type Props = {
  address: ServiceAddress
  /** Whether the family is served here. */
  isChosen: boolean
  onChoose: () => void
  onEdit: () => void
  onDelete: () => void
}

export function AddressCard({ address, isChosen, onChoose, onEdit, onDelete }: Props) {
  const { contact_name: name, contact_phone: phone } = address
  const isServed = Boolean(address.area_id)
  return (
    <Card flush>
      <View className={`gap-2 p-4 ${isServed ? '' : 'opacity-55'}`}>
        <Text className="text-lead font-bold">
          {name} {phone}
        </Text>
        <Text>{stripAddressRegionPrefix(address.detail, address)}</Text>
        <View className="flex-row flex-wrap gap-2">
          {tagsOf(address).map((tag, at) => (
            <Text
              key={tag}
              className={`rounded-md px-2 py-0.5 text-caption ${
                at === 0 && isServed ? 'bg-brand-soft text-brand' : 'bg-page text-muted'
              }`}
            >
              {tag}
            </Text>
          ))}
        </View>
      </View>
      {isServed ? null : (
        <Text className="px-4 pb-3 text-danger">该地址所在城市暂未开通服务，无法作为服务地址</Text>
      )}
      <View className="min-h-12 flex-row items-center border-t border-line pr-2 pl-4">
        {isServed && isChosen ? (
          <Text className="font-semibold text-brand">✓ 当前服务地址</Text>
        ) : null}
        {isServed && !isChosen ? (
          <View className="-ml-1">
            <Button small kind="plain" label="设为服务地址" onPress={onChoose} />
          </View>
        ) : null}
        <View className="flex-1" />
        <IconButton icon="pen" label={`编辑${name}的地址`} tone="muted" onPress={onEdit} />
        <IconButton icon="trash-can" label={`删除${name}的地址`} tone="muted" onPress={onDelete} />
      </View>
    </Card>
  )
}

/** What tells addresses apart. The region comes first; the rest tells a caregiver how to get in. */
function tagsOf(address: ServiceAddress): string[] {
  const { province, city, district, area_name, floor_count, has_elevator, parking } = address
  const tags = [
    [...dedupRegionParts(province, city, district), area_name].filter(Boolean).join(' · '),
  ]
  if (floor_count) tags.push(`${floor_count} 层 · ${has_elevator === 'no' ? '无电梯' : '有电梯'}`)
  if (parking && parking !== 'none') tags.push(parking === 'free' ? '免费停车' : '收费停车')
  return tags
}
