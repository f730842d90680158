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

test('a value is available in any combination, and names a SKU that has it', () => {
  const spec_dimensions = [{ values: ['M', 'L', 'XL', ''] }, { values: ['10片', '30片'] }, {}]
  expect(offered({ ...product, spec_dimensions })).toEqual([
    [
      ['M', true, 2],
      ['L', true, 3],
      ['XL', false, 4],
    ],
    [
      ['10片', true, 1],
      ['30片', true, 2],
    ],
  ])
})

test('a value that does not go with the choice leads to the size that keeps most of it', () => {
  const names = ['M / 10片 / 红', 'L / 50片 / 红', 'L / 50片 / 蓝', 'L / 10片 / 蓝']
  const some = names.map((specName, at) => ({ id: at + 1, specName, stock: 5, status: 'on' }))
  const spec_dimensions = [{ values: ['M', 'L'] }, { values: ['10片', '50片'] }]
  const sized = {
    ...product,
    skus: some,
    spec_dimensions: [...spec_dimensions, { values: ['红'] }],
  }
  expect(offered(sized)).toEqual([
    [
      ['M', true, 1],
      ['L', true, 2],
    ],
    [
      ['10片', true, 1],
      ['50片', true, 2],
    ],
    [['红', true, 1]],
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
