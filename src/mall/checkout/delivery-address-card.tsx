import { useState } from 'react'
import { View } from 'react-native'
import type { Loadable } from '@/core/query/query-view'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { MallAddressForm } from '../addresses/address-form'
import { AddressLines } from '../addresses/address-lines'
import type { MallAddress } from '../addresses/mall-address'

type Props = {
  addresses: MallAddress[]
  chosen?: MallAddress
  /** The read that is to bring the chosen one. */
  awaited?: Pick<Loadable<unknown>, 'error' | 'refetch'>
  onChoose: (id: number) => void
  onManage: () => void
}

export function DeliveryAddressCard(props: Props) {
  const { addresses, chosen, awaited, onChoose, onManage } = props
  const [isUnfolded, setUnfolded] = useState(false)
  const [isAdding, setAdding] = useState(false)
  const add = () => setAdding(true)

  return (
    <Card flush className="gap-1 px-4 pt-1.5 pb-4">
      <View className="flex-row items-center gap-2">
        <Icon name="location-dot" tone="brand" />
        <Text role="heading" className="flex-1 text-lead font-bold">
          收货地址
        </Text>
        <Button small kind="plain" label="新增" onPress={add} />
        <Button small kind="plain" label="管理地址" onPress={onManage} />
      </View>
      {awaited?.error ? (
        <Button kind="soft" label="新地址读取失败，点击重试" onPress={() => awaited.refetch()} />
      ) : awaited ? (
        <Text className="py-3 text-muted">正在更新收货地址…</Text>
      ) : chosen ? (
        <Press
          aria-expanded={isUnfolded}
          onPress={() => setUnfolded(!isUnfolded)}
          className="flex-row items-center gap-2"
        >
          <AddressLines address={chosen} />
          <Icon name={isUnfolded ? 'chevron-up' : 'chevron-down'} tone="muted" size={13} />
        </Press>
      ) : (
        <Button kind="soft" icon="plus" label="添加收货地址" onPress={add} />
      )}
      {isUnfolded && (
        <View role="radiogroup" aria-label="收货地址" className="gap-2 pt-2">
          {addresses.map((address) => {
            const isOn = address.id === chosen?.id
            return (
              <Press
                key={address.id}
                role="radio"
                aria-checked={isOn}
                onPress={() => {
                  onChoose(address.id)
                  setUnfolded(false)
                }}
                className={`flex-row items-center gap-2 rounded-xl border p-3 ${
                  isOn ? 'border-brand bg-brand-soft' : 'border-edge'
                }`}
              >
                <AddressLines isShort address={address} />
                {isOn && <Icon name="check" tone="brand" size={14} />}
              </Press>
            )
          })}
        </View>
      )}
      {isAdding && (
        <MallAddressForm
          at="checkout"
          address={{ is_default: addresses.length === 0 }}
          onSaved={(id) => id && onChoose(id)}
          onClose={() => setAdding(false)}
        />
      )}
    </Card>
  )
}
