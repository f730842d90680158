import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query'
import { readIfChanged, readList, readListed } from '@/core/api/request'
import { safeArray, safeObject } from '@/core/format/safe'
import { storedJson } from '@/core/storage/stored-json'
import type { MallProduct } from '../product/mall-product'

export const ALL = '全部'

export interface ShopView {
  category: string
  keyword: string
  cityId: number | null
}

interface ShopPage {
  list?: MallProduct[]
  hasMore?: boolean
  version?: string
}

const PRODUCTS = '/api/v1/mall/products'

export const isUnfiltered = ({ category, keyword }: ShopView) => category === ALL && !keyword

const filterSellable = (list: unknown) =>
  safeArray<MallProduct>(list).filter(
    (one) => one?.status === 'on' && (one.review_status ?? 'approved') === 'approved',
  )

const cacheKey = (cityId: number | null) => `mall_products_v2_${cityId ?? 'guest'}`

/** Gives a city's first page as it last came. One with nothing to sell is as good as none. */
async function cachedPage(cityId: number | null): Promise<ShopPage | null> {
  const page: ShopPage = safeObject(await storedJson.get(cacheKey(cityId)))
  const list = filterSellable(page.list)
  return list.length > 0
    ? { list, hasMore: page.hasMore, version: page.version || undefined }
    : null
}

export const cachedProducts = (cityId: number | null) =>
  queryOptions({ queryKey: ['mall', 'cached', cityId], queryFn: () => cachedPage(cityId) })

async function readPage(view: ShopView, page: number): Promise<ShopPage> {
  const query = { ...view, page, pageSize: 20 }
  if (page > 1 || !isUnfiltered(view)) return readListed<ShopPage>(PRODUCTS, { query })
  const known = (await cachedPage(view.cityId)) ?? undefined
  const fresh = await readIfChanged(PRODUCTS, known, { query })
  const { version, list, hasMore } = fresh
  if (fresh !== known) await storedJson.set(cacheKey(view.cityId), { version, list, hasMore })
  return fresh
}

export const shopProducts = (view: ShopView) =>
  infiniteQueryOptions({
    queryKey: ['mall', 'products', view],
    queryFn: ({ pageParam }) => readPage(view, pageParam),
    initialPageParam: 1,
    getNextPageParam: (last, _, page) => (last.hasMore ? page + 1 : undefined),
    // An entry that slid to the next page between two requests shows once.
    select: ({ pages }) => {
      const all = pages.flatMap(({ list }, at) => (at ? filterSellable(list) : safeArray(list)))
      return [...new Map(all.map((product) => [product.id, product])).values()]
    },
  })

export const shopCategories = queryOptions({
  queryKey: ['mall', 'categories'],
  queryFn: () => readList<string>('/api/v1/mall/categories'),
})
