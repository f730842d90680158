import { collection, type Db, type Row } from '../core/store'

const entries = collection<Row & { productId: number; skuId: number | null; spec?: string }>(
  'cart_entries',
)
const products = collection<Row & { skus: { id: number; specName: string }[] }>('mall_products')

/** A cart did not tell by which name its family had chosen a size: it is the one that it reads by now. */
export function nameSizes(db: Db) {
  for (const { id, productId, skuId } of db(entries).list(({ spec }) => spec === undefined)) {
    const sku = db(products)
      .get(productId)
      ?.skus.find((one) => one.id === skuId)
    if (sku) db(entries).update(id, { spec: sku.specName })
  }
}
