import type { AddressRecord } from '@/core/format/address'

export type MedicalOrderStatus =
  | 'pending_payment'
  | 'pending_assessment'
  | 'pending_dispatch'
  | 'dispatched'
  | 'checked_in'
  | 'in_service'
  | 'completed'
  | 'refunded'
  | 'cancelled'
  | 'rejected'

/** What an institution carries out of a family's order. Its statuses are not that order's. */
export interface MedicalOrder {
  id: number
  status: MedicalOrderStatus | (string & {})
  order_no?: string
  order_id?: number
  patient_id?: number
  risk_level?: string
  service_form?: string
  created_at?: string
  /** As the family's order has them now, and only while the visit is still to be made. */
  visit?: { time: string; address?: AddressRecord; note?: string }
}
