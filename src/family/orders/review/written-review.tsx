import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { View } from 'react-native'
import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { PhotoRow } from '@/core/ui/photo-row'
import { ShownStars } from '@/core/ui/shown-stars'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import type { OrderReview, ReviewedGoods } from '@/domain/orders/order-review'
import { useAuth } from '@/session/auth-context'
import { reviewOfOrder } from './review-requests'
import type { ReviewType } from './review-rules'

type Order = { type: ReviewType; orderId: number }

export function WrittenReview({ type, orderId }: Order) {
  const { isLoading: isLoginLoading } = useAuth()
  const { data, error, isFetching, refetch } = useQuery({
    ...reviewOfOrder(type, orderId),
    enabled: orderId > 0 && !isLoginLoading,
  })
  if (orderId === 0) return <NoReview />
  // An answer without a review may be from before it was written.
  const isOutdated = data === null && (isFetching || error !== null)
  return (
    <QueryView query={{ data: isOutdated ? undefined : data, error, refetch }} loading={null}>
      {(review) => (review ? <Review type={type} review={review} /> : <NoReview />)}
    </QueryView>
  )
}

const NoReview = () => <EmptyView text="暂无评价" icon="message" />

function Review({ type, review }: Props & Pick<Order, 'type'>) {
  if (review.is_hidden) {
    return <EmptyView text="该评价已被平台隐藏" hint="如有疑问请联系客服" icon="circle-info" />
  }
  return (
    <View className="gap-3 px-4 pb-8">
      <Main review={review} />
      {type === 'service' ? <ServiceCards review={review} /> : null}
      {review.reply ? (
        <Titled title="官方回复">
          <Text>{review.reply}</Text>
        </Titled>
      ) : null}
      {review.append_content ? (
        <Titled title="追评">
          <Said content={review.append_content} images={review.append_images} />
        </Titled>
      ) : null}
    </View>
  )
}

type Props = { review: OrderReview & { goods?: ReviewedGoods[] } }

function Main({ review }: Props) {
  const { is_anonymous, user_name, created_at, star, tags, content, images, goods } = review
  return (
    <Card className="gap-2.5">
      <View className="flex-row items-center gap-2">
        {is_anonymous ? <Icon name="user-secret" tone="muted" size={18} /> : null}
        <Text className="flex-1 font-semibold">
          {is_anonymous ? '匿名用户' : user_name || '用户'}
        </Text>
        <Text className="text-caption text-muted">
          {inChina(momentOf(created_at ?? ''))
            .toDate()
            .toLocaleDateString()}
        </Text>
      </View>
      {goods?.length ? (
        <Text className="text-caption text-muted">{goods.map(({ name }) => name).join('、')}</Text>
      ) : null}
      <ShownStars value={star} />
      <Said tags={tags} content={content} images={images} />
    </Card>
  )
}

function ServiceCards({ review }: Props) {
  const { caregiver_star, platform_star, platform_content } = review
  return (
    <>
      {caregiver_star ? (
        <Titled title="护工服务评价">
          <View className="flex-row items-center justify-between">
            <Text>护工评分</Text>
            <ShownStars value={caregiver_star} />
          </View>
          <Said
            tags={review.caregiver_tags}
            content={review.caregiver_content}
            images={review.caregiver_images}
          />
        </Titled>
      ) : null}
      {platform_star ? (
        <Titled title="平台服务评价">
          <Text>综合评分 {platform_star} 分</Text>
          {platform_content ? <Text>{platform_content}</Text> : null}
        </Titled>
      ) : null}
    </>
  )
}

function Titled({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Card className="gap-2.5">
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      {children}
    </Card>
  )
}

type SaidProps = { tags?: string[]; content?: string; images?: string[] }

function Said({ tags, content, images }: SaidProps) {
  return (
    <>
      {tags?.length ? (
        <View className="flex-row flex-wrap gap-2">
          {tags.map((tag) => (
            <View key={tag} className="rounded-full bg-brand-soft px-3 py-1">
              <Text className="text-caption text-brand">{tag}</Text>
            </View>
          ))}
        </View>
      ) : null}
      {content ? <Text>{content}</Text> : null}
      <PhotoRow photos={images ?? []} label="评价图片" />
    </>
  )
}
