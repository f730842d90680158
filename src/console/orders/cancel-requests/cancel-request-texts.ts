import { ALL, choicesIn, REVIEW_STATUS } from '@/console/kit'
import { fmtDateTime, fmtYuan } from '@/core/format/format'
import { entryIn, safeArray } from '@/core/format/safe'
import { getOrderStatusInfo, type StatusEntry } from '@/core/status/status'
import { asOrder } from '@/domain/orders/order-answer'
import type { CancelRequestList, OrderCancelRequest } from './cancel-request-types'

const ORDER_TYPES = {
  home_care: '居家护理',
  medical: '医疗护理',
  housekeeping: '家政服务',
  activity: '文娱活动',
  video: '视频课程',
  mall: '商城',
}

export const STATE_CHOICES = [ALL, ...choicesIn(REVIEW_STATUS)]

export const stateOf = ({ status }: OrderCancelRequest) =>
  entryIn<StatusEntry>(REVIEW_STATUS, status) ?? REVIEW_STATUS.pending

export const isPending = ({ status }: OrderCancelRequest) => status === 'pending'

export const typeLabel = ({ order_type }: OrderCancelRequest) =>
  entryIn(ORDER_TYPES, order_type) ?? (order_type || '-')

const orderStatusText = ({ order_status }: OrderCancelRequest) =>
  order_status && getOrderStatusInfo(asOrder({ status: order_status }))?.text

export const pendingCount = (answer?: CancelRequestList) =>
  Number(safeArray(answer?.counts).find(({ status }) => status === 'pending')?.c) || 0

const applicant = ({ user_name, user_phone }: OrderCancelRequest) =>
  `${user_name || '-'}（${user_phone || '-'}）`

const bookedTime = ({ scheduled_date, scheduled_time }: OrderCancelRequest) =>
  `${scheduled_date || '-'} ${scheduled_time ?? ''}`.trim()

export function reasonLine(request: OrderCancelRequest) {
  const status = orderStatusText(request)
  return `取消原因：${request.reason_text || '-'}${status ? `  订单状态：${status}` : ''}`
}

export const applicantParts = (request: OrderCancelRequest) => [
  `申请人 ${applicant(request)}`,
  ...(request.contact_phone ? [`联系电话 ${request.contact_phone}`] : []),
]

export const visitParts = (request: OrderCancelRequest) => [
  ...(request.hospital_name ? [`医院 ${request.hospital_name}`] : []),
  ...(request.caregiver_name ? [`护理员 ${request.caregiver_name}`] : []),
  `预约 ${bookedTime(request)}`,
  `金额 ${fmtYuan(request.total_amount)}`,
]

export function factsOf(request: OrderCancelRequest) {
  const fact = (label: string, value?: string | number, wide?: true) => ({
    label,
    value: String(value || '-'),
    wide,
  })
  return [
    fact('申请编号', `#${request.id}`),
    fact('订单类型', typeLabel(request)),
    fact('订单状态', orderStatusText(request) ?? request.order_status),
    fact('申请人', applicant(request)),
    fact('城市', request.city_name || request.city_id),
    fact('取消原因', request.reason_text),
    fact('补充说明', request.remark, true),
    fact('联系电话', request.contact_phone),
    request.hospital_name
      ? fact('服务医院', request.hospital_name)
      : fact('护理员', request.caregiver_name),
    fact('预约时间', bookedTime(request)),
    fact('订单金额', fmtYuan(request.total_amount)),
    fact('申请时间', fmtDateTime(request.applied_at), true),
    request.status === 'rejected' && fact('驳回理由', request.reject_reason, true),
    !isPending(request) &&
      fact('处理人', `${request.handled_by_name || '-'} ${fmtDateTime(request.handled_at)}`, true),
  ]
}
