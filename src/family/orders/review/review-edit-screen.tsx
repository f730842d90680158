import { View } from 'react-native'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { BackButton } from '@/session/back-button'
import { ReviewForm } from './review-form'
import { WrittenReview } from './written-review'

/** The one review of an order: to write, or to read. */
export function ReviewEditScreen() {
  const { type, orderId, orderNo, itemName, readOnly } = useSafeSearchParams()
  const reviewType = type === 'service' ? 'service' : 'mall'
  const id = Number(orderId)
  const order = {
    type: reviewType,
    orderId: Number.isSafeInteger(id) && id > 0 ? id : 0,
    orderNo: String(orderNo ?? ''),
    itemName: String(itemName ?? ''),
  } as const
  return (
    <Screen backgroundColor="#F2F7F4">
      <View className="min-h-14 flex-row items-center gap-3 px-4 py-2">
        <BackButton fallback="/orders" />
        <Text role="heading" className="text-title font-bold">
          {reviewType === 'service' ? '服务评价' : '商品评价'}
        </Text>
      </View>
      {[true, 'true', 1, '1'].includes(readOnly as string) ? (
        <WrittenReview {...order} />
      ) : (
        <ReviewForm {...order} />
      )}
    </Screen>
  )
}
