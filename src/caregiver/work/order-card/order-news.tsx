import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import type { CaregiverOrder } from '../caregiver-order'

function warningsOf(order: CaregiverOrder) {
  const { status, cancel_request_status } = order
  const isOffer = status === 'pending_dispatch'
  return [
    order.has_other_visit && '您在该时段已有其他行程，如无法兼顾请拒单',
    cancel_request_status === 'pending' &&
      `家属已申请取消，平台审核中，${isOffer ? '暂不能接单' : '出发前请先联系家属；审核通过后本单取消，不扣分'}`,
    order.rescheduled &&
      status === 'pending_visit' &&
      `家属已改期，请以当前预约时间为准${order.give_back_score ? '' : '；无法前往可取消订单，不扣分'}`,
    order.late && '已过预约时间，请尽快上门并告知家属；无法上门请取消订单',
    status === 'refunding' &&
      `退款审核中，审核期间${order.end_time ? '暂不能提交完工填报' : '服务暂停'}`,
    order.awaits_report &&
      `服务${order.end_time ? '已结束' : '时间已到'}，完工填报还未提交，提交后收入才会入账`,
    order.lacks_report && '订单已自动完成，完工填报还未提交，请如实补交',
  ].filter((text) => typeof text === 'string')
}

/** What she has to know of an order before she takes its next step. */
export function OrderNews({ order }: { order: CaregiverOrder }) {
  const router = useSafeRouter()
  const { id, unread_messages: unread = 0 } = order
  const warnings = warningsOf(order)
  return (
    <>
      {warnings.map((text) => (
        <View
          key={text}
          role="status"
          className="flex-row items-center gap-2 rounded-xl bg-warning-soft px-3 py-2.5"
        >
          <Icon name="triangle-exclamation" tone="warning" size={15} />
          <Text className="flex-1 font-semibold text-warning">{text}</Text>
        </View>
      ))}
      {unread > 0 && (
        <Press
          label={`家属发来 ${unread} 条新消息，点击查看`}
          onPress={() => router.push('/caregiver/order-chat', { id })}
          className="flex-row items-center gap-2 rounded-xl bg-info-soft px-3"
        >
          <Icon name="message" tone="info" size={15} />
          <Text className="flex-1 font-semibold text-info">家属发来 {unread} 条新消息</Text>
          <Chevron tone="info" />
        </Press>
      )}
    </>
  )
}
