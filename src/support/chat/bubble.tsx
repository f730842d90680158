import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Text } from '@/core/ui/text'

type Props = {
  isOwn: boolean
  /** Says who has written the message. */
  above?: ReactNode
  time?: string
  /** The message's text, or what is drawn in its place. */
  children: ReactNode
}

export function Bubble({ isOwn, above, time, children }: Props) {
  return (
    <View
      className={`max-w-[80%] gap-1 ${isOwn ? 'items-end self-end' : 'items-start self-start'}`}
    >
      {above}
      <View
        className={`max-w-full rounded-2xl px-3.5 py-2.5 ${
          isOwn ? 'rounded-tr-sm bg-brand' : 'rounded-tl-sm border border-line bg-surface'
        }`}
      >
        {typeof children === 'string' ? (
          <Text selectable className={`text-lead ${isOwn ? 'text-surface' : ''}`}>
            {children}
          </Text>
        ) : (
          children
        )}
      </View>
      {time ? <Text className="px-1 text-small text-muted">{time}</Text> : null}
    </View>
  )
}
