import { safeNumber } from '@/core/format/safe'
import { COMPLAINT_STATUS, COMPLAINT_TYPE_LABEL } from '@/domain/orders/order-complaint'
import type { QcComplaint } from '../quality-types'

// A type or a status that is not known shows as it came.

export const typeText = ({ type }: QcComplaint) => COMPLAINT_TYPE_LABEL[type] ?? (type || '-')

export const statusOf = ({ status }: QcComplaint) =>
  COMPLAINT_STATUS[status] ?? { text: status, tone: 'neutral' }

export const moneyText = (yuan?: number) => `¥${safeNumber(yuan).toLocaleString('zh-CN')}`
