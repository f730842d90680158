import { type Column, Inline, Line } from '@/console/kit'
import { fmtDate } from '@/core/format/format'
import { ShownStars } from '@/core/ui/shown-stars'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { isService, levelOf, reviewerOf, serviceLine, starsOf, statusOf } from './review-texts'
import type { ModeratedReview } from './review-types'

export const REVIEW_COLUMNS: Column<ModeratedReview>[] = [
  {
    title: '订单',
    width: 184,
    cell: (review) => (
      <>
        <Inline>
          <Line strong>{review.order_no}</Line>
          {review.is_top ? <Tag text="置顶" tone="orange" /> : null}
        </Inline>
        <Line quiet>
          {reviewerOf(review)} · {isService(review) ? '护理服务' : '商品'}
        </Line>
      </>
    ),
  },
  {
    title: '评分',
    width: 176,
    cell: (review) => (
      <Inline>
        <ShownStars value={starsOf(review)} />
        {review.level ? (
          <Tag {...(levelOf(review) ?? { text: review.level, tone: 'muted' })} />
        ) : null}
      </Inline>
    ),
  },
  {
    title: '内容',
    width: 260,
    main: true,
    cell(review) {
      const text = review.caregiver_content || review.content
      return (
        <>
          {text ? <Line lines={2}>{text}</Line> : null}
          {isService(review) ? <Line quiet>{serviceLine(review)}</Line> : null}
        </>
      )
    },
  },
  { title: '日期', width: 104, cell: (review) => fmtDate(review.created_at) },
  { title: '状态', width: 92, cell: (review) => <ReviewState review={review} /> },
]

export function ReviewState({ review }: { review: ModeratedReview }) {
  return (
    <Inline>
      {review.review_status ? <StatusPill status={statusOf(review.review_status)} /> : null}
      {review.is_hidden ? <StatusPill status="已隐藏" /> : null}
    </Inline>
  )
}
