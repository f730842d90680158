import type { StatusEntry } from '@/core/status/status'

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
  /** The addresses of the pictures. */
  images: string[]
}

/** A family's complaint about an order, and what became of it. */
export interface OrderComplaint extends ComplaintBody {
  id: number
  orderNo: string
  status: 'submitted' | 'accepted' | 'resolved'
  caregiverName?: string
  /** What the order cost, in yuan. */
  amount: number
  createdAt: string
  /** Whether nobody has accepted the complaint within two days. */
  overdue: boolean

  handledByName?: string
  acceptedAt?: string
  acceptedRemark?: string
  resultType?: 'negotiated' | 'compensation' | 'rejected' | 'transfer_refund'
  resolvedAt?: string
  resolvedRemark?: string
}

export const COMPLAINT_TYPE_LABEL: Record<ComplaintType, string> = {
  service_attitude: '服务态度',
  service_quality: '服务质量',
  late_early: '迟到早退',
  personal_safety: '人身安全',
  property_damage: '物品损坏',
  other: '其他',
}

export const COMPLAINT_STATUS = {
  submitted: { text: '已提交', tone: 'warning' },
  accepted: { text: '已受理', tone: 'info' },
  resolved: { text: '已结案', tone: 'success' },
} as const satisfies Record<OrderComplaint['status'], StatusEntry>

export const COMPLAINT_RESULT_LABEL = {
  negotiated: '协商一致',
  compensation: '补偿方案',
  rejected: '驳回投诉',
  transfer_refund: '转退款流程',
} as const
