import { FormDialog, Input, isPositive, Line, parseNumber } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { fmtYuan } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { saveLocalPrice } from '../mall-requests'
import type { AdminMallProduct } from '../mall-types'

/** The error of a local price. An empty field is none: headquarters' price holds then. */
export const localPriceError = (text: string) =>
  text.trim() && !isPositive(text) ? '本地售价需为正数' : undefined

/** What `priceListAt` of the backend makes of the one price that is typed. */
export const SIZES_RULE =
  '有多个规格的商品：最便宜的规格，以及总部价不高于本地售价的规格，都按本地售价出售；其余规格仍按总部价。'

type Props = { product: AdminMallProduct; onClose: () => void }

export function LocalPriceDialog({ product, onClose }: Props) {
  const form = useForm({ price: String(product.my_price ?? '') }, ({ price }) => ({
    price: localPriceError(price),
  }))
  const save = useAction((price: number | null) => saveLocalPrice(product.id, price), {
    done: { title: '已保存', text: '本地售价已更新（家属端展示价）' },
    failed: '保存失败',
    onDone: onClose,
  })
  const onPress = () => form.submit(({ price }) => save.run(parseNumber(price)), inDialog)
  return (
    <FormDialog
      title="编辑本城市售价"
      form={form}
      submit={{ label: '保存', busy: save.isBusy, onPress }}
      onClose={onClose}
    >
      <Line tone="muted">
        {`「${product.name}」总部统一价 ${fmtYuan(product.price)}；留空则回退总部统一价。本城上架/下架请在商品列表点击「本城上架 / 本城下架」操作。`}
      </Line>
      <Line tone="muted">{SIZES_RULE}</Line>
      <Input
        autoFocus
        inputMode="decimal"
        label="本城市售价"
        placeholder="本城市售价（元）"
        {...form.text('price')}
      />
    </FormDialog>
  )
}
