import { View } from 'react-native'
import { joinAddress } from '@/core/format/address'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { ServiceAddress } from '@/family/account/addresses/service-address'
import { ChoiceBox } from '../choice-box'
import { EmptyRecord } from './empty-record'
import { Section } from './section'
import type { Booking } from './use-booking'

/** Where the caregiver comes to. */
export function AddressSection({ booking }: { booking: Booking }) {
  const { form, change, addresses } = booking
  const router = useSafeRouter()
  const manage = () => router.push('/family/addresses')
  return (
    <Section title="服务地址" action={{ label: '管理地址', onPress: manage }}>
      {addresses.length === 0 ? (
        <EmptyRecord
          isLoading={booking.isReadingAddresses}
          icon="location-dot"
          text="暂无地址，点击添加（需绑定服务片区）"
          onPress={manage}
        />
      ) : (
        <View role="radiogroup" aria-label="服务地址" className="gap-2.5">
          {addresses.map((address) =>
            address.area_id ? (
              <AddressRow
                key={address.id}
                address={address}
                isSelected={form.addressId === address.id}
                onPress={() => change({ addressId: address.id })}
              />
            ) : (
              <UnservedAddress key={address.id} address={address} onEdit={manage} />
            ),
          )}
        </View>
      )}
    </Section>
  )
}

type RowProps = { address: ServiceAddress; isSelected: boolean; onPress: () => void }

const AddressRow = ({ address, isSelected, onPress }: RowProps) => (
  <ChoiceBox
    label={`${address.contact_name}，${joinAddress(address, { withAreaName: true })}`}
    isChosen={isSelected}
    onPress={onPress}
    className="flex-row items-center gap-3 p-3.5"
  >
    <AddressText address={address} />
    {isSelected ? <Icon name="circle-check" tone="brand" size={20} /> : null}
  </ChoiceBox>
)

function UnservedAddress({ address, onEdit }: { address: ServiceAddress; onEdit: () => void }) {
  return (
    <View className="gap-2 rounded-2xl bg-surface p-3.5">
      <View className="opacity-55">
        <AddressText address={address} />
      </View>
      <View className="flex-row items-center gap-3">
        <Text className="flex-1 text-caption text-danger">
          该地址暂未绑定服务片区，暂不支持上门
        </Text>
        <Button small kind="soft" label="去编辑" onPress={onEdit} />
      </View>
    </View>
  )
}

const AddressText = ({ address }: { address: ServiceAddress }) => (
  <View className="min-w-0 flex-1 gap-0.5">
    <Text className="font-semibold">
      {address.contact_name} {address.contact_phone}
    </Text>
    <Text className="text-muted">{joinAddress(address, { withAreaName: true })}</Text>
  </View>
)
