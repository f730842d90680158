import { View } from 'react-native'
import { centsToYuan, fmtMoney, yuanToCents } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Strip } from '@/core/ui/strip'
import { Text } from '@/core/ui/text'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { familyAddresses } from '@/family/account/addresses/address-requests'
import { familyElders } from '@/family/account/elders/elder-requests'
import { useAuth } from '@/session/auth-context'

type Props = {
  multiSelected: readonly number[]
  /** The ticked services as far as the catalogue still lists them. */
  selected: CatalogItem[]
  untick: (id: number) => void
  untickAll: () => void
  onCheckout: () => void
}

/** Shows what is ticked, what it costs and the way on. */
export function CheckoutBar({ multiSelected, selected, untick, untickAll, onCheckout }: Props) {
  const count = multiSelected.length
  usePeopleAhead()
  const total = centsToYuan(selected.reduce((sum, { price }) => sum + yuanToCents(price), 0))
  return (
    <BottomBar raised role="group" aria-label="已选服务" className="pt-1">
      <Strip contentContainerClassName="gap-2 px-4">
        {selected.map(({ id, name, price }) => (
          <Press
            key={id}
            label={`移除${name}`}
            onPress={() => untick(id)}
            className="justify-center"
          >
            <View className="h-8 flex-row items-center gap-2 rounded-full bg-brand-soft px-3">
              <Text className="text-caption text-brand">
                {name} <Text className="text-caption text-price">¥{fmtMoney(price)}</Text>
              </Text>
              <Icon name="xmark" tone="brand" size={12} />
            </View>
          </Press>
        ))}
      </Strip>
      <View className="flex-row items-center gap-3 px-4">
        <View className="min-w-0 flex-1">
          <View className="flex-row items-center gap-3">
            <Text aria-live="polite" className="font-semibold">
              已选 {count} 项
            </Text>
            <Press reach={12} onPress={untickAll}>
              <Text className="text-caption text-muted underline">清空已选</Text>
            </Press>
          </View>
          <View className="flex-row flex-wrap items-baseline">
            <Text>
              合计 <Text className="text-title font-bold text-price">¥{fmtMoney(total)}</Text>
            </Text>
            {count > 1 && <Text className="text-caption text-muted"> · 组合下单一次上门完成</Text>}
          </View>
        </View>
        <Button label={count === 1 ? '立即预约' : '去结算'} onPress={onCheckout} />
      </View>
    </BottomBar>
  )
}

/** Reads whom and where the checkout offers, while the family is still choosing. */
function usePeopleAhead() {
  const enabled = useAuth().token !== null
  useScreenQuery({ ...familyElders, enabled, notifyOnChangeProps: [] })
  useScreenQuery({ ...familyAddresses, enabled, notifyOnChangeProps: [] })
}
