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
  /** The visit as the family's order has it now, and only while it is still to be made. */
  visit?: { time: string; address?: AddressRecord; note?: string }
}
