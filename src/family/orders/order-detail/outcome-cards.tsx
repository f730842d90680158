import { View } from 'react-native'
import { fmtMoney } from '@/core/format/format'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { DetailCard } from '@/core/ui/detail-card'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { refundStatus, reviewRoute, reviewStars, reviewText } from './card-texts'
import type { ShownOrder } from './use-order-detail'

export function RefundCard({ order: { refund } }: Pick<ShownOrder, 'order'>) {
  if (!refund) return null
  return (
    <DetailCard title="退款进度">
      <Text>
        金额 ¥{fmtMoney(refund.amount)} ｜ 状态：{refundStatus(refund.status)}
      </Text>
      {refund.reason ? <Text className="text-muted">原因：{refund.reason}</Text> : null}
    </DetailCard>
  )
}

export function ReviewCard({ order, review }: ShownOrder) {
  const router = useSafeRouter()
  if (!review) return null
  const stars = reviewStars(review)
  return (
    <Card
      label={`我的评价，${stars} 星，点击查看完整评价`}
      onPress={() => router.push('/review-edit', { ...reviewRoute(order), readOnly: true })}
      className="gap-2"
    >
      <View className="flex-row items-center justify-between gap-3">
        <Text className="text-lead font-bold">我的评价</Text>
        <Text className="text-caption text-muted">点击查看完整评价 ›</Text>
      </View>
      <View className="flex-row items-center gap-1">
        {[1, 2, 3, 4, 5].map((star) => (
          <Icon key={star} name="star" color={star <= stars ? '#D97706' : '#D5DDD9'} size={18} />
        ))}
        {review.platform_star ? (
          <Text className="ml-2 text-caption text-muted">平台服务 {review.platform_star} 星</Text>
        ) : null}
        {review.is_anonymous || review.caregiver_anonymous ? (
          <Text className="ml-2 text-caption text-muted">匿名</Text>
        ) : null}
      </View>
      <Text numberOfLines={2}>{reviewText(review)}</Text>
    </Card>
  )
}
