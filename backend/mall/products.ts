import type { ProductCard } from '@/domain/home/blocks/home-block-data'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

type MallProduct = ProductCard & Row

const mallProducts = collection<MallProduct>('mall_products')

/** The goods of the mall. None are on sale yet. */
export const products: Area = {
  name: 'products',
  routes(api) {
    api.get('/api/v1/mall/products', 'public', ({ db }) => db(mallProducts).list())
  },
}
