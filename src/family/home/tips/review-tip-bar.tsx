import { useSafeRouter } from '@/core/router/safe-router'
import { TipBar } from '@/domain/home/tips/tip-bar'
import { useDismissal } from '@/domain/home/tips/use-dismissal'

/** Tells how many finished orders wait for a review. */
export function ReviewTipBar({ count }: { count: number }) {
  const router = useSafeRouter()
  const { isOpen, dismiss } = useDismissal('family_review_tip_dismissed_v1')
  if (!isOpen || !(count > 0)) return null
  return (
    <TipBar
      icon="star"
      text={`您有 ${count} 单服务待评价`}
      action="去评价 →"
      onAction={() => router.push('/family/orders')}
      onClose={dismiss}
    />
  )
}
