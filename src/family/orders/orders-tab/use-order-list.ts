import { useState } from 'react'
import { type PagedQuery, usePagedQuery } from '@/core/query/use-paged-query'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { PeriodicOrder, ServiceOrder } from '@/domain/orders/service-order'
import { besideOrders, type OrderFilter, ordersOf } from './order-requests'

interface OrderList {
  orders: PagedQuery<ServiceOrder>
  periodic: PeriodicOrder[]
  /** Ids of orders. */
  reviewed: number[]
}

/** The orders of a filter. Until they are there, those of the last one stay in sight. */
export function useOrderList(filter: OrderFilter): OrderList {
  const [shownFilter, setShownFilter] = useState(filter)
  const asked = usePagedQuery(ordersOf(filter))
  const shown = usePagedQuery({ ...ordersOf(shownFilter), enabled: false })
  const beside = useScreenQuery({ ...besideOrders(filter), enabled: asked.loaded })
  if (filter !== shownFilter && asked.loaded) setShownFilter(filter)

  const orders = {
    ...(asked.loaded ? asked : { ...shown, loadingMore: true }),
    // The button for more stays the same when a page could not be read.
    moreFailed: false,
    async refetch(options?: { throwOnError?: boolean }) {
      await asked.refetch(options)
      await beside.refetch()
    },
  }
  // All at once at first: nothing moves down under the finger, and no order asks for its second review.
  if (!beside.data) return { orders: { ...orders, ...NOTHING_YET }, periodic: [], reviewed: [] }
  return { orders, ...beside.data }
}

const NOTHING_YET = { items: [], loaded: false }
