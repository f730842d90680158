import { View } from 'react-native'
import {
  Button,
  Drawer,
  Facts,
  FormGroup,
  Inline,
  Input,
  Line,
  Loaded,
  Notice,
  Thumbnails,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { safeArray } from '@/core/format/safe'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { ShownStars } from '@/core/ui/shown-stars'
import { Tag } from '@/core/ui/status-pill'
import { ReviewState } from './review-columns'
import { reviewDetail } from './review-requests'
import { isService, levelOf, reviewerOf, starsOf } from './review-texts'
import type { ModeratedReview, ReviewMove } from './review-types'
import type { Moderation } from './use-moderation'

type Props = {
  id: number
  /** What can be done to the review; false for those who may only read. */
  moderation: Moderation | false
  onClose: () => void
}

export function ReviewDrawer({ id, moderation, onClose }: Props) {
  const query = useScreenQuery(reviewDetail(id))
  const { isReadonly } = useInspect()
  const { data } = query
  return (
    <Drawer
      title="评价详情"
      beside={data && <ReviewState review={data} />}
      actions={data && moderation ? actionsOn(data, moderation) : undefined}
      onClose={onClose}
    >
      <Loaded query={query}>
        {(review) => (
          <>
            <Main review={review} />
            {isService(review) && <ServiceBlocks review={review} />}
            {review.reply ? (
              <FormGroup title="官方回复">
                <Line>{review.reply}</Line>
              </FormGroup>
            ) : null}
            {review.append_content || review.append_images?.length ? (
              <FormGroup title="追评">
                <Said text={review.append_content} images={review.append_images} />
              </FormGroup>
            ) : null}
            {moderation ? (
              <Reply id={id} reply={moderation.reply} />
            ) : (
              <Notice tone="muted">
                {isReadonly ? '巡检模式下不可编辑' : '子管理仅可查看，操作需总部权限'}
              </Notice>
            )}
          </>
        )}
      </Loaded>
    </Drawer>
  )
}

function actionsOn(review: ModeratedReview, { move, remove, isBusy }: Moderation) {
  const { id } = review
  const isHeld = review.review_status === 'pending'
  const button = (label: string, made: ReviewMove) => ({
    label,
    busy: move.input?.move === made,
    disabled: isBusy,
    onPress: () => move.run({ id, move: made }),
  })
  return [
    review.is_top ? button('取消置顶', 'untop') : button('置顶', 'top'),
    review.is_hidden ? button('取消隐藏', 'unhide') : button('隐藏', 'hide'),
    { label: '删除', kind: 'danger' as const, disabled: isBusy, onPress: () => remove.run(id) },
    isHeld && { ...button('审核通过', 'approve'), kind: 'primary' as const },
    isHeld && button('驳回', 'reject'),
  ]
}

type OfReview = { review: ModeratedReview }

function Main({ review }: OfReview) {
  const level = levelOf(review)
  return (
    <View className="gap-2">
      <Inline apart>
        <Line strong>{reviewerOf(review)}</Line>
        <Line tone="muted">{review.order_no}</Line>
      </Inline>
      <Inline>
        <ShownStars value={starsOf(review)} />
        {level && <Tag {...level} />}
      </Inline>
      <Said tags={review.tags} text={review.content} images={review.images} />
    </View>
  )
}

function ServiceBlocks({ review }: OfReview) {
  const score = (label: string, value?: number) => ({ label, value: String(value || '-') })
  return (
    <>
      <FormGroup title="护工服务评价">
        <View className="gap-2">
          <Inline>
            <Line tone="muted">护理员</Line>
            <Line>{review.caregiver_name || '未分配'}</Line>
            <Tags texts={review.service_item_names} tone="teal" />
          </Inline>
          <Inline>
            <Line tone="muted">护工评分</Line>
            <ShownStars value={review.caregiver_star ?? 0} />
          </Inline>
          <Said
            tags={review.caregiver_tags}
            text={review.caregiver_content}
            images={review.caregiver_images}
          />
        </View>
      </FormGroup>
      <FormGroup title="平台服务评价">
        <View className="gap-2">
          <Line strong>综合 {review.platform_star || '-'} 分</Line>
          <Facts
            facts={[
              score('响应速度', review.response_speed),
              score('服务专业性', review.service_quality),
              score('售后保障', review.after_sale),
              score('价格透明度', review.price_transparency),
            ]}
          />
          <Said text={review.platform_content} />
        </View>
      </FormGroup>
    </>
  )
}

const Tags = ({ texts, tone }: { texts?: string[]; tone: 'teal' | 'muted' }) =>
  safeArray(texts).map((text, at) => <Tag key={at} text={text} tone={tone} />)

function Said({ tags, text, images }: { tags?: string[]; text?: string; images?: string[] }) {
  return (
    <>
      {tags?.length ? (
        <Inline>
          <Tags texts={tags} tone="muted" />
        </Inline>
      ) : null}
      {text ? <Line>{text}</Line> : null}
      {images?.length ? <Thumbnails label="评价图片" uris={images} /> : null}
    </>
  )
}

function Reply({ id, reply }: { id: number; reply: Moderation['reply'] }) {
  return (
    <FormGroup title="回复评价">
      <Input
        multiline
        label="官方回复内容"
        placeholder="输入官方回复内容"
        maxLength={500}
        value={reply.draft}
        onChangeText={reply.setDraft}
      />
      <View className="items-end">
        <Button
          label="提交回复"
          busy={reply.sendingTo === id}
          disabled={reply.sendingTo !== undefined}
          onPress={() => reply.send(id)}
        />
      </View>
    </FormGroup>
  )
}
