import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asFlag, asId, asOneOf, asText } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { ReviewForm } from './review-form'
import { reviewedGoods } from './review-requests'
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
      ) : type === 'service' ? (
        <ReviewForm key={`service ${orderId}`} {...order} />
      ) : (
        <GoodsReview key={orderId} {...order} />
      )}
    </Screen>
  )
}

/** Waits for the goods: of several the family says which one it means. */
function GoodsReview(order: Omit<Parameters<typeof ReviewForm>[0], 'goods'>) {
  const enabled = !useAuth().isLoading
  const query = useScreenQuery({ ...reviewedGoods(order.orderId), enabled })
  return (
    <QueryView query={query} loading={null}>
      {(goods) => <ReviewForm {...order} goods={goods} />}
    </QueryView>
  )
}
