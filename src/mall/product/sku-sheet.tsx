import { View } from 'react-native'
import { centsToYuan, fmtYuan, yuanToCents } from '@/core/format/format'
import { Button, IconButton } from '@/core/ui/button'
import { Press } from '@/core/ui/press'
import { Sheet } from '@/core/ui/sheet'
import { SmartImage } from '@/core/ui/smart-image'
import { Stepper } from '@/core/ui/stepper'
import { Text } from '@/core/ui/text'
import type { MallProduct, MallSku } from './mall-product'
import { Price } from './product-cards'
import { dimensionsOf, picturesOf } from './product-rules'

type Props = {
  product: MallProduct
  sku: MallSku
  quantity: number
  onChoose: (sku: MallSku, quantity: number) => void
  onConfirm: (way: 'cart' | 'buy') => void
  onClose: () => void
}

export function SkuSheet({ product, sku, quantity, onChoose, onConfirm, onClose }: Props) {
  const dimensions = dimensionsOf(product, sku)
  const total = centsToYuan(yuanToCents(sku.price ?? product.price) * quantity)
  return (
    <Sheet
      visible
      label="选择规格"
      onClose={onClose}
      footer={
        <>
          <View className="flex-row items-baseline justify-between">
            <Text className="font-semibold">合计</Text>
            <Text className="text-title font-bold text-price">{fmtYuan(total)}</Text>
          </View>
          <View className="flex-row gap-3">
            <View className="flex-1">
              <Button kind="soft" label="加入购物车" onPress={() => onConfirm('cart')} />
            </View>
            <View className="flex-1">
              <Button label="立即购买" onPress={() => onConfirm('buy')} />
            </View>
          </View>
        </>
      }
    >
      <View className="flex-row items-start gap-3 pr-2 pl-5">
        <SmartImage uri={picturesOf(product)[0]} className="h-20 w-20 rounded-xl" />
        <View className="flex-1 gap-0.5">
          <Price product={product} sku={sku} />
          <Text className="text-caption text-muted">
            库存 {sku.stock} 件{product.sales ? ` ｜ 已售 ${product.sales} 件` : ''}
          </Text>
          <Text>已选：{sku.specName || '默认规格'}</Text>
        </View>
        <IconButton icon="xmark" label="关闭" tone="muted" onPress={onClose} />
      </View>
      <View className="gap-4 px-5 pt-4">
        {dimensions.map(({ name, values }, at) => (
          <View key={at} className="gap-2">
            <Text className="font-semibold">{name}</Text>
            <View role="radiogroup" aria-label={name} className="flex-row flex-wrap gap-2">
              {values.map(({ value, isChosen, isAvailable, sku: named }) => (
                <Press
                  key={value}
                  role="radio"
                  aria-checked={isChosen}
                  disabled={!isAvailable}
                  onPress={() =>
                    named && onChoose(named, Math.max(1, Math.min(quantity, named.stock)))
                  }
                  className={`max-w-full items-center justify-center rounded-xl border px-4 py-1.5 ${
                    isChosen ? 'border-brand bg-brand-soft' : 'border-edge'
                  } ${isAvailable ? '' : 'opacity-45'}`}
                >
                  <Text className={isChosen ? 'font-semibold text-brand-deep' : ''}>
                    {isAvailable ? value : `${value}（无货）`}
                  </Text>
                  {dimensions.length === 1 && named ? (
                    <Text className="text-caption text-price">
                      {fmtYuan(named.price ?? product.price)}
                    </Text>
                  ) : null}
                </Press>
              ))}
            </View>
          </View>
        ))}
        <View className="flex-row items-center justify-between">
          <Text className="font-semibold">购买数量</Text>
          <Stepper
            label="购买数量"
            value={quantity}
            min={1}
            max={product.is_first_experience ? 1 : sku.stock}
            onChange={(value) => onChoose(sku, value)}
          />
        </View>
      </View>
    </Sheet>
  )
}
