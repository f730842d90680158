import { asFlag, asId, asOneOf, asText } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { PageHeader } from '@/session/page-header'
import { ReviewForm } from './review-form'
import { WrittenReview } from './written-review'

const PARAMS = {
  type: asOneOf('service'),
  orderId: asId,
  orderNo: asText,
  itemName: asText,
  readOnly: asFlag,
}

/** The one review of an order: to write, or to read. */
export function ReviewEditScreen() {
  const { type, orderId = 0, orderNo = '', itemName = '', readOnly } = useSafeSearchParams(PARAMS)
  const order = { type: type ?? 'mall', orderId, orderNo, itemName } as const
  return (
    <Screen>
      <PageHeader title={type === 'service' ? '服务评价' : '商品评价'} fallback="/orders" />
      {readOnly ? (
        <WrittenReview {...order} />
      ) : (
        <ReviewForm key={`${order.type} ${orderId}`} {...order} />
      )}
    </Screen>
  )
}
