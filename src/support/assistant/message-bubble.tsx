import { View } from 'react-native'
import { dialPhone } from '@/core/shell/open-external'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { Bubble } from '../chat/bubble'
import type { AiChatMessage, AiProductCard, AiRecommendation } from './ai-records'
import { extractPhones, unitLabel } from './ai-rules'
import { ProductCardBubble } from './product-card'
import { QuickReplies } from './quick-replies'

type Props = {
  item: AiChatMessage
  onPick: (text: string) => void
  onCardPress: (card: AiProductCard) => void
  onRecommendation: (url: string) => void
  onFeedback: (resolved: boolean) => void
}

export function MessageBubble({ onCardPress, ...props }: Props) {
  const { role, content, product, streaming } = props.item
  const body = product ? (
    <ProductCardBubble card={product} onPress={() => onCardPress(product)} />
  ) : (
    content + (streaming ? '▋' : '')
  )
  if (role === 'user') return <Bubble isOwn>{body}</Bubble>
  return (
    <View aria-live="polite" aria-busy={streaming} className="gap-1.5">
      <View className="flex-row items-center gap-1.5">
        <View className="size-6 items-center justify-center rounded-full bg-brand">
          <Icon name="headset" tone="surface" size={12} />
        </View>
        <Text className="text-caption text-muted">晴禾乐居客服</Text>
      </View>
      {body ? <Bubble isOwn={false}>{body}</Bubble> : null}
      {streaming ? null : <AfterAnswer {...props} />}
    </View>
  )
}

function AfterAnswer({ item, onPick, onRecommendation, onFeedback }: Omit<Props, 'onCardPress'>) {
  const { citations = [], followups = [], options = [], recommendations = [] } = item
  const sources = citations.slice(0, 3).map((source) => `《${source?.title ?? ''}》`)
  return (
    <>
      {sources.length > 0 ? (
        <Text className="text-caption text-muted">参考：{sources.join('\u3000')}</Text>
      ) : null}
      {followups.length > 0 ? (
        <View className="items-start">
          <Text className="text-caption text-muted">你可能还想说：</Text>
          {[...new Set(followups)].map((text) => (
            <Press key={text} onPress={() => onPick(text)} className="max-w-full justify-center">
              <Text className="text-brand underline">{text}</Text>
            </Press>
          ))}
        </View>
      ) : null}
      <QuickReplies texts={options} onPick={onPick} />
      {recommendations.map((one) => (
        <Recommendation
          key={one.url + one.title}
          {...one}
          onPress={() => onRecommendation(one.url)}
        />
      ))}
      {extractPhones(item.content).map((phone) => (
        <Press
          key={phone}
          onPress={() => dialPhone(phone)}
          className="flex-row items-center gap-2 self-start rounded-full border border-edge bg-surface px-4"
        >
          <Icon name="phone" tone="brand" size={14} />
          <Text className="font-bold text-brand">{phone}</Text>
          <Text className="text-caption text-muted">拨打 / 复制</Text>
        </Press>
      ))}
      {item.failed ? (
        <Text className="text-danger">AI 客服暂时不可用，可点击下方「转人工」提交工单</Text>
      ) : (
        <View className="flex-row flex-wrap items-center gap-x-2">
          <Text className="text-caption text-muted">这条回答有帮助吗？</Text>
          <Button
            small
            label="已解决"
            kind={item.feedbackResolved === true ? 'primary' : 'quiet'}
            onPress={() => onFeedback(true)}
          />
          <Button
            small
            label="未解决"
            kind={item.feedbackResolved === false ? 'destructive' : 'quiet'}
            onPress={() => onFeedback(false)}
          />
        </View>
      )}
    </>
  )
}

function Recommendation(props: AiRecommendation & { onPress: () => void }) {
  const { title, reason, price, unit, onPress } = props
  const cost = price && Number(price) !== 0 ? `¥${price}${unitLabel(unit)}` : ''
  return (
    <View className="w-4/5">
      <Card label={`${title} ${cost}`} onPress={onPress} className="flex-row items-center gap-2">
        <View className="min-w-0 flex-1">
          <Text className="font-bold">{title}</Text>
          {reason ? (
            <Text numberOfLines={3} className="text-caption text-muted">
              {reason}
            </Text>
          ) : null}
        </View>
        {cost ? <Text className="font-bold text-price">{cost}</Text> : null}
        <Icon name="chevron-right" tone="muted" size={12} />
      </Card>
    </View>
  )
}
