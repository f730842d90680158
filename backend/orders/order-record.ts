import type { ListedOrder, OrderItem, ServiceOrder } from '@/family/orders/service-order'
import { collection, type Row } from '../core/store'
import type { OrderStatus } from './order-moves'

type Shown = Omit<ServiceOrder, 'id' | 'status' | 'created_at' | 'events' | 'items_snapshot'>

/**
 * An order with everything as it was when it was placed: prices, address and elder do not follow
 * later changes. Only `order-moves` gives it another status.
 */
export interface OrderRecord extends Row, Omit<Shown, Exclude<keyof ListedOrder, 'session_id'>> {
  accountId: number
  status: OrderStatus
  created_at: string
  events: NonNullable<ServiceOrder['events']>
  items_snapshot: OrderItem[]
  /** What it was asked for with, to know a repeat of it. */
  request?: string

  elder_ids?: number[]
  /** The versions of what the family has agreed to. */
  agreements?: { service?: string; medical?: string }
  medical_order?: Record<string, string>
  /** The institution that carries out medical care. */
  provider_org_id?: number
  provider_region_id?: number

  package_id?: number
  package_name?: string
  caregiver_count?: number
  /** Visits of a package that are done. */
  visits_done?: number
}

export const serviceOrders = collection<OrderRecord>('service_orders')
