export type ComplaintType =
  | 'service_attitude'
  | 'service_quality'
  | 'late_early'
  | 'personal_safety'
  | 'property_damage'
  | 'other'

export interface ComplaintBody {
  type: ComplaintType
  content: string
  contactPhone: string
  /** Addresses. */
  images: string[]
}

/** A family's complaint about an order, and what became of it. */
export interface OrderComplaint extends ComplaintBody {
  id: number
  orderNo: string
  status: 'submitted' | 'accepted' | 'resolved'
  caregiverName?: string
  /** Of the order, in yuan. */
  amount: number
  createdAt: string
  /** Nobody has accepted it within two days. */
  overdue: boolean

  handledByName?: string
  acceptedAt?: string
  acceptedRemark?: string
  resultType?: 'negotiated' | 'compensation' | 'rejected' | 'transfer_refund'
  resolvedAt?: string
  resolvedRemark?: string
}
