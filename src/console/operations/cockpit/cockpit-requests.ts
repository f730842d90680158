import { queryOptions } from '@tanstack/react-query'
import type { InboxMessage } from '@/console/inbox'
import type { Overview } from '@/console/regions'
import { read, readList } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import type { OrderStatus } from '@/core/status/order-status'
import type { Figure } from '../figures'
import { merged } from './cockpit-rules'

export type Todos = Partial<
  Record<
    | 'pendingCaregivers'
    | 'pendingComplaints'
    | 'pendingRefunds'
    | 'rejectedOrders'
    | 'urgentRejected'
    | 'qcAlerts'
    | 'expiringCerts',
    Figure
  >
>

export type CockpitSummary = {
  todayOrders?: Figure
  todayGmv?: Figure
  todayCompleted?: Figure
  todayNewUsers?: Figure
  todayNewCaregivers?: Figure
  /** `fulfillDone` of `fulfillTotal`, in percent. */
  fulfillRate?: Figure
  fulfillTotal?: Figure
  fulfillDone?: Figure
  statusDist?: { status: OrderStatus; count: Figure }[]
  orderTrend?: { day: string; orders: Figure; gmv: Figure }[]
  certDist?: { cert_type: string; count: Figure }[]
  cityTop10?: { name?: string; gmv: Figure }[]
  todos?: Todos
}

/** The inbox's fields name what it is about. */
export type CockpitNotice = Partial<
  Pick<InboxMessage, 'kind' | 'boardKey' | 'about' | 'orderId' | 'sourceId'>
> & {
  id: number | string
  content: string
  created_at?: string | null
  order_id?: number | string | null
}

const POLLED = { refetchInterval: 15_000, gcTime: 0 }

/** `failures` counts the reads that have failed in a row since the summary came. */
type Shown = { summary: CockpitSummary; failures: number }

/**
 * The cockpit's figures. Each answer is merged into the one before, in the cache: so it starts
 * empty again with another scope, and with each `screen` that is opened.
 */
export const cockpitSummary = (screen: string) =>
  queryOptions({
    ...POLLED,
    queryKey: ['console', 'cockpit', screen],
    async queryFn({ client, queryKey }): Promise<Shown> {
      const shown = () => client.getQueryData<Shown>(queryKey)
      try {
        const answer = await read<CockpitSummary>('/api/v1/admin/dashboard')
        return { summary: merged(shown()?.summary, answer), failures: 0 }
      } catch (error) {
        const kept = shown()
        if (!kept) throw error
        return { ...kept, failures: kept.failures + 1 }
      }
    },
  })

export const cockpitNotices = queryOptions({
  ...POLLED,
  queryKey: ['console', 'cockpit-notices'],
  queryFn: () => readList<CockpitNotice>('/api/v1/admin/notifications'),
})

type RegionRow = NonNullable<Overview['regions']>[number]

/** The figures of one region. An overview that does not list it leaves its row as it was. */
export const inspectedRegion = (regionId: number) =>
  queryOptions({
    ...POLLED,
    queryKey: ['console', 'cockpit-region', regionId],
    async queryFn({ client, queryKey }): Promise<Partial<RegionRow>> {
      const { regions } = await read<Overview>('/api/v1/admin/region-overview')
      const row = safeArray(regions).find((one) => Number(one.region_id) === regionId)
      return row ?? client.getQueryData<Partial<RegionRow>>(queryKey) ?? {}
    },
  })
