import { useState } from 'react'
import { usePagedQuery } from '@/core/query/use-paged-query'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { reviewedOrderIds } from '../reviews/review-requests'
import { type OrderFilter, ordersOf, periodicOrders } from './order-requests'

/**
 * Gives the orders of a filter. Until they are there, those of the last one stay in sight. They do
 * not wait for what stands beside them: the services of a period, and which orders have their
 * review.
 */
export function useOrderList(filter: OrderFilter) {
  const [shownFilter, setShownFilter] = useState(filter)
  const asked = usePagedQuery(ordersOf(filter))
  const shown = usePagedQuery({ ...ordersOf(shownFilter), enabled: false })
  const periodic = useScreenQuery(periodicOrders)
  const reviewed = useScreenQuery(reviewedOrderIds)
  const isAnswered = asked.loaded || asked.error !== null
  if (filter !== shownFilter && isAnswered) setShownFilter(filter)

  function reloadBeside() {
    void periodic.refetch()
    void reviewed.refetch()
  }

  const orders = {
    ...(isAnswered ? asked : { ...shown, loadingMore: true }),
    refetch(options?: { throwOnError?: boolean }) {
      reloadBeside()
      return asked.refetch(options)
    },
  }
  return { orders, periodic, reviewed, reloadBeside }
}
