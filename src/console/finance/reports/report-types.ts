import type { MallOrderStatus } from '@/core/status/mall-status'
import type { OrderStatus } from '@/core/status/order-status'
import type { Clearing } from '../clearings/clearing-types'

/** What one business has brought in, in yuan. */
interface BizRevenue {
  biz: string
  orderCount?: number
  totalAmount?: number
  hqAmount?: number
  franchiseeAmount?: number
  travelFee?: number
}

export interface BizRevenueStats {
  /** "hq" for the whole country. */
  role: string
  biz?: BizRevenue[]
  monthlyInProgress?: { count: number; amount: number }
  orderStats?: Partial<Record<'service' | 'package' | 'activity', number>>
}

export type OrderFilter = '' | 'settled' | 'pending' | 'refunded'

/** An order with its split, net of reversals. */
export interface OrderSettlementRow {
  id: number
  order_no?: string
  settle_status?: string
  status: OrderStatus
  total_amount?: number
  settle_hq: number
  settle_franchisee: number
  settle_caregiver: number
  settle_travel_fee: number
  city_name?: string
  family_phone?: string
  prepaid_amount?: number
  final_amount?: number
  created_at: string
}

/** A split record. That of a refund is "reversed", and its amounts are negative. */
export interface Settlement {
  id: number
  order_no?: string
  caregiver_name?: string
  status: string
  total_amount: number
  hq_amount: number
  franchisee_amount?: number | null
  caregiver_amount: number
  travel_fee?: number
  ratio_snapshot?: Clearing['profit_ratio']
  created_at: string
  remark?: string
}

export interface MallSale {
  id: number
  order_no: string
  city_name?: string
  status: MallOrderStatus
  items_snapshot?: { name: string; quantity: number; commissionRate?: number | null }[]
  total_amount: number
  commission_amount?: number
  commission_rate_snapshot?: number | null
  franchisee_amount?: number
  paid_at?: string
  created_at: string
}

export interface MallFinanceReport {
  summary?: Partial<Pick<MallSale, 'total_amount' | 'commission_amount' | 'franchisee_amount'>>
  rows?: MallSale[]
}

export interface FinanceExportLog {
  id: number
  action: string
  admin_name?: string
  created_at: string
  /** Some records have it as JSON text. */
  detail?: { count?: number; totalAmount?: number; masked?: boolean } | string | null
}
