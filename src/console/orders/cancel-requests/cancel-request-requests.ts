import { queryOptions } from '@tanstack/react-query'
import type { Paging } from '@/console/kit'
import { path, readListed, write } from '@/core/api/request'
import type { CancelDecision, CancelRequestList } from './cancel-request-types'

const CANCEL_REQUESTS = '/api/v1/admin/order-cancel-requests'

type Filters = { status: string; cityId: string; from: string; to: string; orderId: string }

export const cancelRequestList = (asked: Filters & Paging) =>
  queryOptions({
    queryKey: ['console', 'cancel-requests', asked],
    queryFn() {
      const { page, pageSize, status, cityId, from, to, orderId } = asked
      return readListed<CancelRequestList>(CANCEL_REQUESTS, {
        query: { page, pageSize, status, cityId, from, to, orderId },
      })
    },
  })

export const decideCancelRequest = (id: number, body: CancelDecision) =>
  write(path`${CANCEL_REQUESTS}/${id}/review`, { body })
