import { queryOptions } from '@tanstack/react-query'
import { readList } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import type { OrderStatus } from '@/core/status/order-status'
import type { CaregiverOrder } from '../caregiver-order'
import { readHall } from '../work-requests'
import { pinsOf } from './order-pins'

const COMPLETED = { status: 'completed' satisfies OrderStatus, page: 1, size: 50 }

/**
 * The pins of all orders. Two requests give one answer: when either fails, all pins stay as they
 * were.
 */
export const orderPins = () =>
  queryOptions({
    queryKey: ['caregiver-order-pins'],
    async queryFn() {
      const hall = await readHall()
      const done = await readList<CaregiverOrder>('/api/v1/caregiver/orders', {
        query: COMPLETED,
        at: 'list',
      })
      return pinsOf({
        pending: safeArray(hall.available),
        active: safeArray(hall.active),
        done,
      })
    },
  })
