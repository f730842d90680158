import { View } from 'react-native'
import { Button, IconButton } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import type { AiProductCard } from './ai-records'
import { cardKind, cardPrice } from './ai-rules'

type Props = { card: AiProductCard }

function Cover({ card }: Props) {
  if (card.coverUrl) return <SmartImage uri={card.coverUrl} className="size-11 rounded-lg" />
  return (
    <View className="size-11 items-center justify-center rounded-lg bg-brand-soft">
      <Icon name={card.type === 'service' ? 'broom' : 'bag-shopping'} tone="brand" size={18} />
    </View>
  )
}

const Price = ({ card }: Props) =>
  cardPrice(card) ? <Text className="font-bold text-price">{cardPrice(card)}</Text> : null

export function ProductCardBubble({ card, onPress }: Props & { onPress: () => void }) {
  return (
    <Press
      onPress={onPress}
      className="w-60 max-w-full flex-row items-center gap-2.5 rounded-xl bg-surface p-2.5"
    >
      <Cover card={card} />
      <View className="flex-1">
        <Text className="text-small text-muted">{cardKind(card)}</Text>
        <Text className="font-semibold">{card.title}</Text>
        <Price card={card} />
      </View>
      <Icon name="chevron-right" tone="muted" size={12} />
    </Press>
  )
}

type StripProps = Props & { disabled: boolean; onSend: () => void; onClose: () => void }

/** Offers to send what the user has come from. */
export function ContextCardStrip({ card, disabled, onSend, onClose }: StripProps) {
  return (
    <View className="flex-row items-center gap-2 rounded-xl border border-line py-1.5 pl-2">
      <Cover card={card} />
      <View className="min-w-0 flex-1">
        <Text className="font-semibold">{card.title}</Text>
        <Price card={card} />
      </View>
      <Button small label={`发送${cardKind(card)}`} disabled={disabled} onPress={onSend} />
      <IconButton icon="xmark" label="收起卡片" tone="muted" onPress={onClose} />
    </View>
  )
}
