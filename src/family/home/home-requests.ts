import { queryOptions } from '@tanstack/react-query'
import dayjs from 'dayjs'
import { api } from '@/core/api/api'
import { safeArray, safeCall, safeObject } from '@/core/format/safe'
import { queryClient } from '@/core/query/query-client'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { ServicePackage } from '@/domain/catalog/service-package'
import type { AdSlot } from '@/domain/home/blocks/ad-slot'
import type { CourseCard, HomeBlockData, ProductCard } from '@/domain/home/blocks/home-block-data'
import { SITE_CONFIG, type SiteConfig } from '@/domain/home/site-config'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { reviewedOrderIds } from '@/family/orders/reviews/review-requests'
import { shareCatalogItems } from '../catalog/catalog-requests'
import { recallHome } from './home-memory'

/** A list may come bare or in an object; one that is not opened for service says so. */
export type ListAnswer<Entry> =
  Entry[] | { list?: Entry[]; cityStatus?: string; message?: string } | null

type Articles = NonNullable<HomeBlockData['articles']>

export interface HomeCategory {
  id: number
  name: string
  icon?: string
  sort?: number
  items_count?: number
}

/** What the backend said for the home of one city. What could not be read is missing. */
export interface HomeAnswers {
  cityId?: number
  regionId?: number
  /** The local date of the load, "YYYY-MM-DD". */
  today: string
  /** The last load got no services: what is here of them is older. */
  itemsFailed?: boolean
  items?: ListAnswer<CatalogItem>
  packages?: ListAnswer<ServicePackage>
  quickEntries?: Record<string, boolean>
  site?: SiteConfig
  ads?: ListAnswer<AdSlot>
  articles?: ListAnswer<Articles[number]>
  products?: ListAnswer<ProductCard>
  categories?: HomeCategory[]
}

export const HOME_MID_SLOTS = ['family_home_mid_1', 'family_home_mid_2', 'family_home_mid_3']

export const homeAnswers = (cityId?: number, regionId?: number) =>
  queryOptions({
    queryKey: ['home', 'content', cityId, regionId],
    queryFn: () => loadHome(cityId, regionId),
  })

/** Each request fails alone. Where it did, what the same city answered before stays. */
async function loadHome(cityId?: number, regionId?: number): Promise<HomeAnswers> {
  const city = cityId ? `cityId=${cityId}` : ''
  const region = cityId && regionId ? `&regionId=${regionId}` : ''
  const slots = HOME_MID_SLOTS.join(',')
  const today = dayjs().format('YYYY-MM-DD')
  const paths = {
    items: `/api/v1/catalog/items?${city}${region}`,
    categories: '/api/v1/catalog/categories',
    site: `${SITE_CONFIG}?${city}`,
    packages: `/api/v1/catalog/packages?${city}`,
    quickEntries: `/api/v1/catalog/quick-entries?${city}`,
    ads: `/api/v1/catalog/ads?slot=${slots}${city && `&${city}`}`,
    articles: `/api/v1/catalog/articles?${city}`,
    products: `/api/v1/mall/products?${city}`,
  }
  const answers = await Promise.all(
    Object.entries(paths).map(async ([name, path]) => {
      const answer = await api<object | null>(path.replace(/\?$/, '')).catch(() => null)
      // A page in place of the answer, as a public network's login sends it.
      const isAnswer = answer !== null && typeof answer === 'object' && !('error' in answer)
      return isAnswer ? [[name, answer]] : []
    }),
  )
  const fresh: Partial<HomeAnswers> = Object.fromEntries(answers.flat())
  const itemsFailed = fresh.items === undefined
  if (fresh.items && !Array.isArray(fresh.items)) {
    shareCatalogItems({ cityId: cityId ?? null, regionId: regionId ?? null }, fresh.items)
  }
  return { ...(await earlierHome(cityId)), ...fresh, cityId, regionId, today, itemsFailed }
}

async function earlierHome(cityId?: number) {
  const loaded = queryClient
    .getQueriesData<HomeAnswers>({ queryKey: ['home', 'content'] })
    .find(([, home]) => home && home.cityId === cityId)
  if (loaded) return loaded[1]
  const recalled = await recallHome()
  return recalled?.cityId === cityId ? recalled : undefined
}

/** The list of an answer; nothing when it holds none. */
export function listOf<Entry>(answer: ListAnswer<Entry> | undefined): Entry[] | undefined {
  const list = Array.isArray(answer) ? answer : answer?.list
  return Array.isArray(list) ? list.filter(Boolean) : undefined
}

/** The family as its home greets it. */
export interface HomeProfileSummary {
  nickname?: string
  avatarUrl?: string
  phone?: string
  idVerified: boolean
}

export const familyMe = queryOptions({
  queryKey: ['home', 'me'],
  queryFn: async (): Promise<HomeProfileSummary> => {
    const me = safeObject(await api<Record<string, string | null> | null>('/api/v1/family/me'))
    const { nickname, avatarUrl, phone, id_verified } = me
    return {
      nickname: nickname || undefined,
      avatarUrl: avatarUrl || undefined,
      phone: phone || undefined,
      idVerified: Boolean(id_verified),
    }
  },
})

const readOrders = async (query: string) =>
  safeArray(listOf(await api<ListAnswer<ServiceOrder>>(`/api/v1/orders?${query}`)))

/** What is under way or still to come. */
export const activeOrders = queryOptions({
  queryKey: ['home', 'active-orders'],
  queryFn: () => readOrders('active=1'),
})

export const familyVideos = queryOptions({
  queryKey: ['home', 'videos'],
  queryFn: async () => {
    const answer = await api<{ data?: { list?: CourseCard[] } } | null>(
      '/api/v1/family/videos?limit=50',
    )
    return safeArray(answer?.data?.list)
  },
})

/** How many finished services nobody has reviewed. Courses and memberships take no review. */
export const pendingReviews = queryOptions({
  queryKey: ['home', 'pending-reviews'],
  queryFn: async () => {
    const completed = (await safeCall(() => readOrders('status=completed'))).filter(
      ({ order_type }) => order_type !== 'video' && order_type !== 'subscription',
    )
    if (completed.length === 0) return 0
    const reviewed = await safeCall(reviewedOrderIds.queryFn)
    return completed.filter(({ id }) => !reviewed.includes(Number(id))).length
  },
})
