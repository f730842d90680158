import { useState } from 'react'
import { View } from 'react-native'
import { messageOf } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { MultiChips } from '@/core/ui/chips'
import { Switch } from '@/core/ui/switch'
import { Text } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import { useSending } from '@/core/use-sending'
import { PhotoCard } from './photo-card'
import { PlatformCard } from './platform-card'
import { sendReview } from './review-requests'
import {
  EMPTY_REVIEW,
  type ReviewForm as Form,
  levelLabel,
  MOST_TEXT,
  type ReviewType,
  reviewBody,
  reviewProblem,
  tagsFor,
} from './review-rules'
import { StarRow } from './star-row'
import { useReviewPhotos } from './use-review-photos'

type Props = { type: ReviewType; orderId: number; orderNo: string; itemName: string }

export function ReviewForm({ type, orderId, orderNo, itemName }: Props) {
  const router = useSafeRouter()
  const [form, setForm] = useState(EMPTY_REVIEW)
  const change = (changes: Partial<Form>) => setForm((old) => ({ ...old, ...changes }))
  const photos = useReviewPhotos()
  const { isSending, send } = useSending()

  const leave = () => router.backOr('/orders')

  async function submit() {
    // The photos that are on their way belong to it.
    const images = await photos.settled()
    if (!images) return
    try {
      await sendReview(reviewBody(type, orderId, form, images))
    } catch (error) {
      return Alert.alert('提交失败', messageOf(error, '评价提交失败，请重试'))
    }
    Alert.alert('提交成功', '感谢您的评价', [{ text: '好的', onPress: leave }])
  }

  function handleSubmit() {
    const problem = reviewProblem(type, form)
    if (problem) return Alert.alert('提示', problem)
    void send(submit)
  }

  return (
    <View className="gap-3 px-4 pb-6">
      {/* What is being sent stays as it is. */}
      <View className={`gap-3 ${isSending ? 'pointer-events-none' : ''}`}>
        <Card className="gap-1">
          <Text className="font-semibold">订单 {orderNo}</Text>
          {itemName ? <Text className="text-caption text-muted">{itemName}</Text> : null}
        </Card>
        <RatingCard type={type} form={form} change={change} />
        {type === 'service' ? <PlatformCard form={form} change={change} /> : null}
        <PhotoCard {...photos} />
      </View>
      <Button label="提交评价" busy={isSending} onPress={handleSubmit} />
    </View>
  )
}

type RatingProps = { type: ReviewType; form: Form; change: (changes: Partial<Form>) => void }

function RatingCard({ type, form, change }: RatingProps) {
  const { star, tags, content, isAnonymous } = form
  const isService = type === 'service'
  const title = isService ? '护工服务评价' : '商品评价'
  const shown = tagsFor(type, star)
  return (
    <Card className="gap-3">
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      <View className="-ml-1.5 flex-row items-center gap-2">
        <StarRow label={title} value={star} onChange={(to) => change({ star: to })} />
        <Text className="shrink text-muted">{star === 0 ? '点击星级' : levelLabel(star)}</Text>
      </View>
      <MultiChips
        label="评价标签"
        choices={shown.map((tag) => ({ key: tag, label: tag }))}
        values={tags}
        onChange={(chosen) => {
          const kept = tags.filter((tag) => !shown.includes(tag) || chosen.includes(tag))
          change({ tags: [...new Set([...kept, ...chosen])] })
        }}
      />
      <TextArea
        label="评价内容"
        lines={4}
        placeholder={`写下您的${isService ? '服务' : '购物'}体验（选填，0-500字）`}
        maxLength={MOST_TEXT}
        value={content}
        onChangeText={(text) => change({ content: text })}
        counter={`${content.length}/${MOST_TEXT}`}
      />
      <View className="flex-row items-center justify-between">
        <Text>匿名评价</Text>
        <Switch
          label="匿名评价"
          value={isAnonymous}
          onChange={(on) => change({ isAnonymous: on })}
        />
      </View>
    </Card>
  )
}
