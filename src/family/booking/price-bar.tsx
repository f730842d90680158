import type { ReactNode } from 'react'
import { View } from 'react-native'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Text } from '@/core/ui/text'

type Props = {
  /** What the price is for. */
  text: string
  price: string
  /** The button that orders. */
  children: ReactNode
}

/** The price and the one step on, always in sight. */
export function PriceBar({ text, price, children }: Props) {
  return (
    <BottomBar className="flex-row items-center gap-3">
      <View className="min-w-0 flex-1">
        <Text className="text-caption text-muted">{text}</Text>
        <Text aria-live="polite" className="text-title font-bold text-price">
          {price}
        </Text>
      </View>
      {children}
    </BottomBar>
  )
}
