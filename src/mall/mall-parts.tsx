import type { ReactNode } from 'react'
import { View } from 'react-native'
import { fmtYuan } from '@/core/format/format'
import { safeNumber } from '@/core/format/safe'
import { NamedValue } from '@/core/ui/detail-card'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { Text, TextInput } from '@/core/ui/text'

type Money = number | string | undefined

export const freightText = (freight: Money) => (safeNumber(freight) > 0 ? fmtYuan(freight) : '包邮')

type Goods = { name: string; spec?: string; price: Money; quantity: number; imageUrl?: string }

/** Shows one line of an order, before it is made and after. */
export function GoodsLine({ name, spec, price, quantity, imageUrl }: Goods) {
  return (
    <View className="flex-row items-center gap-3">
      <SmartImage uri={imageUrl} className="h-15 w-15 rounded-xl" />
      <View className="min-w-0 flex-1">
        <Text className="font-semibold">{name}</Text>
        {spec ? <Text className="text-caption text-muted">规格：{spec}</Text> : null}
        <View className="flex-row justify-between">
          <Text className="font-semibold text-price">{fmtYuan(price)}</Text>
          <Text className="text-muted">x{quantity}</Text>
        </View>
      </View>
    </View>
  )
}

type Sums = {
  goods: Money
  freight: Money
  discount?: Money
  total: Money
}

export function Amounts({ goods, freight, discount, total }: Sums) {
  return (
    <>
      <NamedValue name="商品总价">
        <Text>{fmtYuan(goods)}</Text>
      </NamedValue>
      <NamedValue name="运费">
        <Text>{freightText(freight)}</Text>
      </NamedValue>
      {safeNumber(discount) > 0 && (
        <NamedValue name="优惠金额">
          <Text>-{fmtYuan(discount)}</Text>
        </NamedValue>
      )}
      <NamedValue name="实付金额">
        <Text className="text-lead font-bold text-price">{fmtYuan(total)}</Text>
      </NamedValue>
    </>
  )
}

export function Notice({ children }: { children: ReactNode }) {
  return (
    <View role="alert" className="flex-row items-center gap-2 rounded-xl bg-warning-soft px-3 py-2">
      <Icon name="triangle-exclamation" tone="warning" />
      <Text className="flex-1">{children}</Text>
    </View>
  )
}

type SearchProps = {
  hint: string
  text: string
  onType: (text: string) => void
  onSearch?: () => void
}

export function SearchBox({ hint, text, onType, onSearch }: SearchProps) {
  return (
    <View className="h-11.5 min-w-0 flex-1 flex-row items-center gap-2 rounded-full border border-edge bg-surface px-4">
      <Icon name="magnifying-glass" tone="muted" size={15} />
      <TextInput
        aria-label={hint}
        placeholder={hint}
        value={text}
        onChangeText={onType}
        onSubmitEditing={onSearch}
        returnKeyType="search"
        autoCorrect={false}
        className="h-full min-w-0 flex-1 py-0 web:outline-none"
      />
    </View>
  )
}
