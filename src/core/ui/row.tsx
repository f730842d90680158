import { Children, isValidElement, type ReactNode } from 'react'
import { View } from 'react-native'
import { Card } from './card'
import { Icon } from './icon/icon'
import { Press } from './press'
import { Text } from './text'
import type { ColorToken } from './theme'

/** A card of rows with a line between each two. */
export function Rows({ children }: { children: ReactNode }) {
  return (
    <Card flush>
      {Children.toArray(children).map((row, index) => (
        <View
          key={isValidElement(row) ? row.key : index}
          className={index > 0 ? 'border-t border-line' : ''}
        >
          {row}
        </View>
      ))}
    </Card>
  )
}

type Props = {
  title: string
  text?: string
  /** Stands left of the texts: a picture, an icon, a person's initial. */
  start?: ReactNode
  /** Stands right of them: an amount, a pill, a small button. */
  end?: ReactNode
  onPress?: () => void
}

/** One record of a list. Rows that lead somewhere show an arrow. */
export function Row({ title, text, start, end, onPress }: Props) {
  const content = (
    <>
      {start}
      <View className="min-w-0 flex-1">
        <Text numberOfLines={2} className="font-semibold">
          {title}
        </Text>
        {text ? <Text className="text-caption text-muted">{text}</Text> : null}
      </View>
      {end}
      {onPress ? <Chevron /> : null}
    </>
  )
  const box = 'min-h-14 flex-row items-center gap-3 px-4 py-3'
  if (!onPress) return <View className={box}>{content}</View>
  return (
    <Press
      label={text ? `${title}，${text}` : title}
      onPress={onPress}
      className={`${box} active:bg-page`}
    >
      {content}
    </Press>
  )
}

/** Says that a row leads on. */
export const Chevron = ({ tone = 'muted' }: { tone?: ColorToken }) => (
  <Icon name="chevron-right" tone={tone} size={12} />
)
