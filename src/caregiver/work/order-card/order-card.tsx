import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { StatusEntry } from '@/core/status/status'
import { Card } from '@/core/ui/card'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'
import { useColor } from '@/core/ui/use-color'
import type { CaregiverOrder } from '../caregiver-order'
import { itemTexts } from '../order-facts'
import type { CardTexts } from './card-texts'

type Props = {
  order: CaregiverOrder
  texts: CardTexts
  /** The colour of a frame around an order that is the caregiver's own. */
  frame?: Tone
  /** Above the title. */
  head?: ReactNode
  /** Below the title. */
  note?: string
  /** Beside the address. */
  distance?: ReactNode
  /** What the buttons lead to, where no dialog says it. */
  terms?: string
  /** A lesser button, left of the one that most come for. */
  secondary?: ReactNode
  primary: ReactNode
}

/** An order as every pool shows it. */
export function OrderCard({ order, texts, frame, head, note, distance, terms, ...buttons }: Props) {
  const frameColor = useColor(frame ?? 'brand')
  return (
    <View
      testID={`order-card-${order.id}`}
      className="mx-4 mt-3 rounded-2xl"
      style={frame ? { boxShadow: `0 0 0 1.5px ${frameColor}` } : null}
    >
      <Card className="gap-1.5">
        {head}
        <View className="flex-row items-center gap-2">
          <Text role="heading" className="flex-1 text-lead font-bold">
            {itemTexts(order).join('、')}
          </Text>
          {texts.number ? <Text className="text-caption text-muted">{texts.number}</Text> : null}
        </View>
        {note ? <Text className="text-caption text-muted">{note}</Text> : null}
        <IconLine icon="clock" text={texts.time} aside={texts.duration} />
        <IconLine icon="user" text={texts.elder} />
        <IconLine icon="user-group" text={texts.crew} />
        <IconLine icon="triangle-exclamation" text={texts.warning} isWarning />
        <IconLine icon="location-dot" text={texts.address}>
          {distance}
        </IconLine>
        <IconLine icon="toolbox" text={texts.tools} />

        <View className="mt-1.5 gap-2 border-line border-t pt-3">
          <View className="flex-row items-end gap-3">
            <View className="flex-1">
              <Text className="text-caption text-muted">预估收入（履约池结算）</Text>
              <Text className="text-headline font-bold text-brand">¥{texts.income}</Text>
            </View>
            {buttons.secondary ? null : buttons.primary}
          </View>
          {texts.subsidy ? <Text className="text-caption text-muted">{texts.subsidy}</Text> : null}
          {terms ? <Text className="text-caption text-muted">{terms}</Text> : null}
          {buttons.secondary ? (
            <View className="flex-row gap-3">
              <View className="flex-[2]">{buttons.secondary}</View>
              <View className="flex-[3]">{buttons.primary}</View>
            </View>
          ) : null}
        </View>
      </Card>
    </View>
  )
}

type IconLineProps = {
  icon: IconName
  text?: string
  aside?: string
  isWarning?: boolean
  children?: ReactNode
}

export function IconLine({ icon, text, aside, isWarning, children }: IconLineProps) {
  if (!text && !children) return null
  return (
    <View className="flex-row items-start gap-2">
      <View className="w-4 items-center pt-1">
        <Icon name={icon} tone={isWarning ? 'warning' : 'muted'} size={14} />
      </View>
      <Text
        numberOfLines={isWarning ? 2 : undefined}
        className={`flex-1 ${isWarning ? 'text-warning' : ''}`}
      >
        {text}
        {aside ? (
          <>
            {' · '}
            <Text className="text-muted web:whitespace-nowrap">{aside}</Text>
          </>
        ) : null}
      </Text>
      {children}
    </View>
  )
}

/** A card's head: what kind of order it is, and a few quiet words beside that. */
export const CardBadge = ({ badge, beside }: { badge: StatusEntry; beside?: string }) => (
  <View className="flex-row flex-wrap items-center justify-between gap-x-2">
    <StatusPill status={badge} />
    {beside ? <Text className="text-muted">{beside}</Text> : null}
  </View>
)
