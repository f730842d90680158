import { useState } from 'react'
import { View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { type Form, inDialog, useForm } from '@/core/form/use-form'
import { MOST_REVIEW_CHARACTERS } from '@/core/limits'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Chips, MultiChips } from '@/core/ui/chips'
import { Switch } from '@/core/ui/switch'
import { Text } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import type { ReviewedGoods } from '@/domain/orders/order-review'
import { PhotoCard } from './photo-card'
import { PlatformCard } from './platform-card'
import { sendReview } from './review-requests'
import {
  EMPTY_REVIEW,
  levelLabel,
  type ReviewDraft,
  type ReviewType,
  reviewBody,
  reviewErrors,
  tagsFor,
} from './review-rules'
import { StarRow } from './star-row'
import { useReviewPhotos } from './use-review-photos'

type Props = {
  type: ReviewType
  orderId: number
  orderNo: string
  itemName: string
  /** The goods of an order of the mall. */
  goods?: ReviewedGoods[]
}

export function ReviewForm({ type, orderId, orderNo, itemName, goods: offered = [] }: Props) {
  const router = useSafeRouter()
  // Once it is sent, those that it is about are the only ones: the form stands still behind the thanks.
  const [goods] = useState(offered)
  const isOneOfSeveral = goods.length > 1
  const start: ReviewDraft = { ...EMPTY_REVIEW, productId: isOneOfSeveral ? null : goods[0]?.id }
  const form = useForm(start, (draft) => reviewErrors(type, draft))
  useLeaveQuestion(form.isChanged, '评价尚未提交')
  const photos = useReviewPhotos(form)
  const send = useAction(
    async () => {
      // The photos that are on their way belong to it.
      if (!(await photos.arrived())) return false
      await sendReview(reviewBody(type, orderId, form.latest()))
      return true
    },
    {
      failed: { title: '提交失败', otherwise: '评价提交失败，请重试' },
      onDone(isSent) {
        if (!isSent) return
        form.markSaved(form.latest())
        const leave = { text: '好的', onPress: () => router.backOr('/orders') }
        Alert.alert('提交成功', '感谢您的评价', [leave])
      },
    },
  )

  return (
    <View className="gap-3 px-4 pb-6">
      {/* What is being sent stays as it is. */}
      <View className={`gap-3 ${send.isBusy ? 'pointer-events-none' : ''}`}>
        <Card className="gap-1">
          <Text className="font-semibold">订单 {orderNo}</Text>
          {isOneOfSeveral ? (
            <>
              <Text className="text-caption text-muted">您要评价哪件商品？</Text>
              <Chips
                label="要评价的商品"
                choices={goods.map(({ id, name }) => ({ key: id, label: name }))}
                value={form.values.productId ?? null}
                onChange={(productId) => form.set({ productId })}
              />
            </>
          ) : itemName ? (
            <Text className="text-caption text-muted">{itemName}</Text>
          ) : null}
        </Card>
        <RatingCard type={type} form={form} />
        {type === 'service' ? <PlatformCard form={form} /> : null}
        <PhotoCard {...photos} />
      </View>
      <Button
        label="提交评价"
        busy={send.isBusy}
        onPress={() => form.submit(() => send.run(), inDialog)}
      />
    </View>
  )
}

function RatingCard({ type, form }: { type: ReviewType; form: Form<ReviewDraft> }) {
  const { star, tags, content } = form.values
  const isService = type === 'service'
  const title = isService ? '护工服务评价' : '商品评价'
  const shown = tagsFor(type, star)
  return (
    <Card className="gap-3">
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      <View className="-ml-1.5 flex-row items-center gap-2">
        <StarRow label={title} {...form.choice('star')} />
        <Text className="shrink text-muted">{star === 0 ? '点击星级' : levelLabel(star)}</Text>
      </View>
      <MultiChips
        label="评价标签"
        choices={shown.map((tag) => ({ key: tag, label: tag }))}
        values={tags}
        onChange={(chosen) => {
          const kept = tags.filter((tag) => !shown.includes(tag) || chosen.includes(tag))
          form.set({ tags: [...new Set([...kept, ...chosen])] })
        }}
      />
      <TextArea
        label="评价内容"
        lines={4}
        placeholder={`写下您的${isService ? '服务' : '购物'}体验（选填，0-${MOST_REVIEW_CHARACTERS}字）`}
        maxLength={MOST_REVIEW_CHARACTERS}
        {...form.text('content')}
        counter={`${content.length}/${MOST_REVIEW_CHARACTERS}`}
      />
      <View className="flex-row items-center justify-between">
        <Text>匿名评价</Text>
        <Switch label="匿名评价" {...form.choice('isAnonymous')} />
      </View>
    </Card>
  )
}
