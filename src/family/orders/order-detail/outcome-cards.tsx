import { View } from 'react-native'
import { fmtMoney } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import { Card } from '@/core/ui/card'
import { DetailCard } from '@/core/ui/detail-card'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import type { OrderReview } from '@/domain/orders/order-review'
import { refundStatus, refundsOf, reviewRoute, reviewStars, reviewText } from './card-texts'
import type { ShownOrder } from './use-order-detail'

export function RefundCard({ order }: Pick<ShownOrder, 'order'>) {
  const refunds = refundsOf(order)
  if (refunds.length === 0) return null
  return (
    <DetailCard title="退款进度">
      {refunds.map((refund, at) => (
        <View key={at} className="gap-1">
          <Text>
            金额 <Text className="text-price">¥{fmtMoney(refund.amount)}</Text> ｜ 状态：
            {refundStatus(refund)}
          </Text>
          {refund.reason ? <Text className="text-muted">原因：{refund.reason}</Text> : null}
        </View>
      ))}
    </DetailCard>
  )
}

export function ReviewCard({ order, review }: ShownOrder) {
  return (
    <QueryView inline query={review} loading={null} failure="评价加载失败">
      {(written) => (written ? <WrittenCard order={order} review={written} /> : null)}
    </QueryView>
  )
}

function WrittenCard({ order, review }: Pick<ShownOrder, 'order'> & { review: OrderReview }) {
  const router = useSafeRouter()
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
      <View className="flex-row flex-wrap items-center gap-1">
        {[1, 2, 3, 4, 5].map((star) => (
          <Icon
            key={star}
            name="star"
            tone="faint"
            color={star <= stars ? palette.star : undefined}
            size={18}
          />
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
