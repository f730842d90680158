import { centsToYuan, yuanToCents } from '@/core/format/format'
import { safeArray, safeNumber, safeObject } from '@/core/format/safe'
import { asId, asText } from '@/core/router/params'
import type { CartItem } from '../cart/cart-item'
import type { WantedItem } from '../cart/cart-requests'
import type { MallProduct } from '../product/mall-product'

/**
 * One line of a checkout. Amounts are in yuan. The backend prices the order, and refuses it where the
 * family has seen another total.
 */
export interface CheckoutLine {
  productId: number
  name: string
  imageUrl?: string
  price: number
  freight: number
  spec: string
  quantity: number
}

/** Reads what a link says is to be bought at once. */
export const asItems = (value: unknown) =>
  safeArray(value).flatMap((entry): WantedItem[] => {
    const { productId, skuId, spec, quantity } = safeObject(entry)
    const id = asId(productId)
    const pieces = Math.max(1, Math.floor(safeNumber(quantity)))
    return id
      ? [{ productId: id, skuId: asId(skuId) ?? null, spec: asText(spec) ?? '', quantity: pieces }]
      : []
  })

export const lineOfEntry = (entry: CartItem): CheckoutLine => ({
  productId: entry.product_id,
  name: entry.name,
  imageUrl: entry.image_url,
  price: safeNumber(entry.price),
  freight: safeNumber(entry.freight),
  spec: entry.spec ?? '',
  quantity: entry.quantity,
})

const skuOfItem = ({ skuId, spec }: WantedItem, { skus }: MallProduct) =>
  safeArray(skus).find((sku) =>
    skuId === null ? sku.specName === (spec || '标准装') : Number(sku.id) === skuId,
  )

export function lineOfItem(item: WantedItem, product: MallProduct): CheckoutLine {
  const sku = skuOfItem(item, product)
  return {
    productId: item.productId,
    name: product.name,
    imageUrl: product.image_url,
    price: safeNumber(sku?.price ?? product.price),
    freight: safeNumber(product.freight),
    spec: sku?.specName ?? item.spec,
    quantity: item.quantity,
  }
}

/** Adds up the lines. Each pays its freight once, whatever its quantity. */
export function amountsOf(lines: CheckoutLine[]) {
  const goods = lines.reduce((sum, line) => sum + yuanToCents(line.price) * line.quantity, 0)
  const freight = lines.reduce((sum, line) => sum + yuanToCents(line.freight), 0)
  return {
    goods: centsToYuan(goods),
    freight: centsToYuan(freight),
    total: centsToYuan(goods + freight),
  }
}
