import type { MallProduct } from './mall-product'
import { currentSku, dimensionsOf, isSoldOut } from './product-rules'

const skus = [
  { id: 1, specName: 'M / 10片', stock: 0, status: 'on' },
  { id: 2, specName: 'M / 30片', stock: 5, status: 'on' },
  { id: 3, specName: 'L / 10片', stock: 5, status: 'on' },
  { id: 4, specName: 'XL / 30片', stock: 5, status: 'off' },
]
const product: MallProduct = { id: 1, name: '纸尿裤', price: 39, skus }

const offered = (one: MallProduct) =>
  dimensionsOf(one, currentSku(one)).map(({ values }) =>
    values.map(({ value, isAvailable, sku }) => [value, isAvailable, sku?.id]),
  )

test('a value is available in any combination, and names a SKU only with the current choice', () => {
  const spec_dimensions = [{ values: ['M', 'L', 'XL', ''] }, { values: ['10片', '30片'] }, {}]
  expect(offered({ ...product, spec_dimensions })).toEqual([
    [
      ['M', true, 2],
      ['L', true, undefined],
      ['XL', false, 4],
    ],
    [
      ['10片', true, 1],
      ['30片', true, 2],
    ],
  ])
})

test('without dimensions whole names are chosen', () => {
  expect(offered(product)).toEqual([
    [
      ['M / 10片', false, 1],
      ['M / 30片', true, 2],
      ['L / 10片', true, 3],
      ['XL / 30片', false, 4],
    ],
  ])
})

test('a SKU that is off sale can be reached through its values, but has no pieces', () => {
  expect(currentSku(product, 4)).toMatchObject({ specName: 'XL / 30片', stock: 0 })
})

test('a product without SKUs is its own', () => {
  const plain = { ...product, skus: [], stock: 2 }
  expect(currentSku(plain)).toMatchObject({ id: null, specName: '默认', price: 39, stock: 2 })
  expect([offered(plain), isSoldOut(plain), isSoldOut({ ...plain, stock: 0 })]).toEqual([
    [],
    false,
    true,
  ])
})
