import { View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { fmtYuan } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button, IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Checkbox } from '@/core/ui/checkbox'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { Tag } from '@/core/ui/status-pill'
import { Stepper } from '@/core/ui/stepper'
import { Text } from '@/core/ui/text'
import type { CartItem } from './cart-item'
import { deleteItems, updateItem } from './cart-requests'
import { needsOtherSize } from './cart-rules'

type Props = {
  item: CartItem
  isUsable: boolean
  /** Takes the place of the selection while the cart is being edited. */
  mark?: { isOn: boolean; toggle: () => void }
}

export function CartRow({ item, isUsable, mark }: Props) {
  const router = useSafeRouter()
  const { id, name, spec, quantity } = item
  const title = spec ? `${name}-${spec}` : name
  const update = useAction((change: Parameters<typeof updateItem>[1]) => updateItem(id, change), {
    failed: '操作失败',
  })
  const remove = useAction(() => deleteItems([item]), {
    confirm: {
      title: '删除商品',
      text: `确定将【${title}】该商品移出购物车吗？`,
      yes: '删除',
      danger: true,
    },
    failed: { title: '删除失败，请重试', toast: true },
  })

  const openProduct = () => router.push('/family/mall-product', { id: item.product_id })

  function setQuantity(wanted: number) {
    if (wanted > quantity && quantity >= item.stock) {
      void showAlert('库存不足', '已超出当前可售库存上限')
    } else {
      void update.run({ quantity: wanted })
    }
  }

  return (
    <Card flush className="flex-row items-center py-3 pr-2 pl-3">
      <View className="w-11">
        <Checkbox
          label={`选择${title}`}
          checked={isUsable && (mark ? mark.isOn : item.selected)}
          disabled={!isUsable}
          onChange={(selected) => (mark ? mark.toggle() : void update.run({ selected }))}
        >
          {''}
        </Checkbox>
      </View>
      <View className="min-w-0 flex-1 gap-1">
        <View className="flex-row items-start">
          <Press
            label={title}
            disabled={!isUsable}
            onPress={openProduct}
            className={`flex-1 flex-row gap-3 ${isUsable ? '' : 'opacity-60'}`}
          >
            <SmartImage uri={item.image_url} className="h-16 w-16 rounded-xl" />
            <View className="flex-1 items-start gap-0.5">
              <Text className="font-semibold">{name}</Text>
              <Text className="text-caption text-muted">规格：{spec || '默认'}</Text>
              {isUsable ? null : <Tag text="已失效" tone="neutral" />}
            </View>
          </Press>
          {mark ? null : (
            <IconButton
              icon="trash-can"
              tone="muted"
              label={`删除${title}`}
              onPress={() => remove.run()}
            />
          )}
        </View>
        <View className="flex-row items-center justify-between pr-1">
          <Text className={`text-lead font-bold ${isUsable ? 'text-price' : 'text-muted'}`}>
            {fmtYuan(item.price)}
          </Text>
          {isUsable && (
            <Stepper label={`${name}数量`} value={quantity} min={1} onChange={setQuantity} />
          )}
          {!isUsable && needsOtherSize(item) && (
            <Button small kind="soft" label="重新选择规格" onPress={openProduct} />
          )}
        </View>
      </View>
    </Card>
  )
}
