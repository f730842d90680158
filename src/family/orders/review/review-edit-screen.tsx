import { useSafeSearchParams } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { PageHeader } from '@/session/page-header'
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
      <PageHeader title={reviewType === 'service' ? '服务评价' : '商品评价'} fallback="/orders" />
      {[true, 'true', 1, '1'].includes(readOnly as string) ? (
        <WrittenReview {...order} />
      ) : (
        <ReviewForm {...order} />
      )}
    </Screen>
  )
}
