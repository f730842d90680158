import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import type { CaregiverOrder } from '../caregiver-order'

/** What the family has done about a visit since it was accepted: told before she sets out. */
export function OrderNews({ order }: { order: CaregiverOrder }) {
  const router = useSafeRouter()
  const { id, cancel_request_status, rescheduled, unread_messages: unread = 0 } = order
  const isOffer = order.status === 'pending_dispatch'
  const warnings = [
    cancel_request_status === 'pending' &&
      `家属已申请取消，平台审核中，${isOffer ? '暂不能接单' : '出发前请先联系家属'}`,
    rescheduled && order.status === 'pending_visit' && '家属已改期，请以当前预约时间为准',
  ].filter((text) => typeof text === 'string')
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
