import { View } from 'react-native'
import { Facts, Inline, Line, Loaded, Notice, Section } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { StatusEntry } from '@/core/status/status'
import { ShownStars } from '@/core/ui/shown-stars'
import { Tag } from '@/core/ui/status-pill'
import { orderMessages } from '../order-requests'
import type { DetailReview, OrderDetail } from '../order-types'

// What family and caregiver have said.

type Props = { order: OrderDetail }

export function Review({ order }: Props) {
  const none = order.status === 'completed' ? '该订单尚未评价' : '订单未完成，暂无评价'
  return (
    <Section title="评价记录（只读）" footnote="评价为业务记录，仅可追加追评，不可修改或删除">
      {order.review ? <GivenReview review={order.review} /> : <Line tone="muted">{none}</Line>}
    </Section>
  )
}

function GivenReview({ review }: { review: DetailReview }) {
  const { caregiver_content, content, platform_content, platform_star } = review
  const stars = review.caregiver_star ?? 0
  const texts = [
    { label: '护工评语', value: caregiver_content },
    { label: '评价内容', value: content === caregiver_content ? '' : content },
    { label: '平台评语', value: platform_content },
  ].flatMap(({ label, value }) => (value ? { label, value, wide: true } : []))
  return (
    <>
      <View className="flex-row flex-wrap gap-x-6 gap-y-2">
        <Stars label="护工服务" stars={stars} />
        {platform_star ? <Stars label="平台服务" stars={platform_star} /> : null}
        <Inline>
          {review.is_anonymous || review.caregiver_anonymous ? (
            <Tag text="匿名评价" tone="muted" />
          ) : null}
          {review.review_status === 'pending' ? <Tag text="敏感词待审核" tone="warning" /> : null}
        </Inline>
      </View>
      {texts.length > 0 ? <Facts facts={texts} /> : <Line tone="muted">用户未填写文字评语</Line>}
      <Line quiet>提交时间 {fmtDateTime(review.created_at)}</Line>
    </>
  )
}

const Stars = ({ label, stars }: { label: string; stars: number }) => (
  <Inline>
    <ShownStars value={stars} />
    <Line>
      {label} {stars}星
    </Line>
  </Inline>
)

const senderOf = (role: string): StatusEntry =>
  role === 'family'
    ? { text: '家属', tone: 'success' }
    : { text: role === 'caregiver' ? '护理员' : role, tone: 'info' }

export function Messages({ order }: Props) {
  const thread = useScreenQuery(orderMessages(order.id))
  const messages = safeArray(thread.data?.messages)
  return (
    <Section
      title={`订单消息记录（${thread.data ? `${messages.length}条 · ` : ''}只读）`}
      footnote="工单与业务记录不可删除，仅允许状态流转与追加（无删改入口）"
    >
      {thread.data?.closed === true ? (
        <Notice tone="muted" icon="lock">
          订单已结束，联系通道已关闭；以下沟通记录永久保留，仅供取证查看
        </Notice>
      ) : null}
      <Loaded query={thread} loading={<Line tone="muted">加载中…</Line>}>
        {() =>
          messages.length === 0 ? (
            <Line tone="muted">暂无消息记录（双方未通过平台聊天沟通）</Line>
          ) : (
            messages.map(({ id, sender_role, sender_name, created_at, content }) => (
              <View key={id} className="gap-1">
                <Inline>
                  <Tag {...senderOf(sender_role)} />
                  {sender_name ? <Line>{sender_name}</Line> : null}
                  <Line quiet>{fmtDateTime(created_at)}</Line>
                </Inline>
                <Line>{content}</Line>
              </View>
            ))
          )
        }
      </Loaded>
    </Section>
  )
}
