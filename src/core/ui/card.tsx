import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Press } from './press'
import { shadows } from './theme'

/** A breath of brand green under everything that lies on the page. */
const softShadow = { boxShadow: shadows.card }

type Props = {
  children: ReactNode
  /** Makes the whole card one button; then it needs a `label`. */
  onPress?: () => void
  label?: string
  /** Leaves out the inner space, for rows that reach the edges and bring their own. */
  flush?: boolean
  /** Makes the card as high as its place: for cards side by side. */
  fills?: boolean
  className?: string
}

export function Card({ children, onPress, label, flush = false, fills, className = '' }: Props) {
  const grow = fills ? 'grow' : ''
  // The shadow lies outside the box that cuts off the corners of what is inside.
  const inside = `${flush ? 'overflow-hidden rounded-2xl' : 'p-4'} ${grow} ${className}`
  const box = `rounded-2xl bg-surface ${grow}`
  if (onPress) {
    return (
      <View className={box} style={softShadow}>
        <Press label={label} onPress={onPress} className={`rounded-2xl active:bg-page ${inside}`}>
          {children}
        </Press>
      </View>
    )
  }
  return (
    <View className={box} style={softShadow}>
      <View className={inside}>{children}</View>
    </View>
  )
}
