import { queryOptions } from '@tanstack/react-query'
import type { Paging } from '@/console/kit'
import { orAll } from '@/console/kit'
import { read } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'

/** Figures of the hub: money in yuan, rates in percent. */
type Figures<Names extends string> = Partial<Record<Names, number>>

export type DataHubSummary = {
  content?: Figures<'publishedArticles' | 'articles30d' | 'draftArticles'>
  interaction?: Figures<
    | `total${'Reads' | 'Likes' | 'Comments' | 'Shares' | 'Favorites'}`
    | 'reads30d'
    | 'comment7d'
    | 'like7d'
    | 'likes30d'
  >
  service?: Figures<
    'totalOrders' | 'orders30d' | 'totalGmv' | 'gmv30d' | 'avgRating' | 'completedOrders'
  >
}

type Reactions = 'likes' | 'comments' | 'favorites'
type Titled = { id: number; title: string }

export type DataHubContent = {
  list?: (Titled & { category?: string } & Figures<Reactions | 'reads' | 'shares' | 'ctr'>)[]
  totals?: Figures<Reactions | 'articles' | 'reads' | 'shares'>
  videos?: {
    list?: (Titled & { priceMode?: string; status?: string } & Figures<
        Reactions | 'price' | 'plays' | 'sales' | 'convertRate'
      >)[]
    totals?: Figures<
      Reactions | 'videos' | 'paidVideos' | 'plays' | 'buyers' | 'revenue' | 'purchases'
    >
  }
}

export type DataHubServices = {
  totals?: Figures<'totalOrders' | 'orders30d' | 'totalGmv' | 'prepaidGmv'>
  rates?: Figures<
    | `${'completion' | 'good' | 'repurchase'}Rate`
    | `${'completed' | 'cancelled'}Orders`
    | `${'repeat' | 'total'}Users`
    | `avg${'Caregiver' | 'Platform'}Star`
    | 'reviewCount'
  >
  daily?: { day: string; orders: number; gmv: number }[]
  topItems?: { name: string; orders: number; gmv: number }[]
}

export type MedicalCareOverview = Figures<
  | 'onSaleItems'
  | 'orgCount'
  | 'ordered'
  | 'dispatching'
  | 'completed'
  | 'qualityPending'
  | 'amountTotal'
>

export type DataHubUser = {
  id: number
  nickname: string
  age: number | null
  elderCount: number
  phone?: string
  gender?: string
  cityName?: string
  interactionCount: number
  registeredAt?: string | null
  lastActiveAt?: string | null
}

export type DataHubUserPage = {
  users?: DataHubUser[]
  total?: number
  pageSize?: number
  updatedAt?: string
  cities?: { id: number; name: string; user_count: number }[]
}

type Query = Record<string, string | number | undefined>

const KEY = ['console', 'data-hub'] as const

async function readData<Data>(name: string, query?: Query) {
  const address = `/api/v1/admin/data-hub/${name}`
  return (await read<{ data: Data }>(address, { query, needs: 'data' })).data
}

const source = <Data>(name: string, query?: Query) =>
  queryOptions({ queryKey: [...KEY, name, query], queryFn: () => readData<Data>(name, query) })

export const hubSummary = source<DataHubSummary>('summary')
export const hubServices = source<DataHubServices>('services')

export type Range = '7' | '30' | ''

export const hubContent = (range: Range) =>
  source<DataHubContent>('articles', { range: orAll(range), sort: 'read' })

export const medicalOverview = queryOptions({
  queryKey: [...KEY, 'medical'],
  async queryFn() {
    const address = '/api/v1/admin/medical-care/overview'
    return (await read<{ overview?: MedicalCareOverview }>(address)).overview ?? {}
  },
})

export const NO_FILTERS = {
  ageBand: '',
  cityId: '',
  registeredFrom: '',
  registeredTo: '',
  keyword: '',
}

export function hubUsers({ page, pageSize, ...filters }: typeof NO_FILTERS & Paging) {
  const query = { page, pageSize, ...filters }
  return queryOptions({
    queryKey: [...KEY, 'users', query],
    async queryFn() {
      const { users, ...rest } = await readData<DataHubUserPage>('users', query)
      return { ...rest, list: safeArray(users) }
    },
  })
}
