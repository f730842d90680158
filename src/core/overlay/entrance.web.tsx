import { View } from 'react-native'
import type { EntranceProps } from './entrance'

const START = {
  faded: { opacity: 0 },
  below: { transform: 'translateY(100%)' },
  right: { transform: 'translateX(100%)' },
  above: { transform: 'translateY(-100%)', opacity: 0 },
}

// One function for each, made once: React calls a ref again when it changes.
const enter = (from: keyof typeof START) => (view: View | null) => {
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const element = view as unknown as HTMLElement | null
  element?.animate([START[from], {}], { duration: 220, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' })
}
const ENTER = {
  faded: enter('faded'),
  below: enter('below'),
  above: enter('above'),
  right: enter('right'),
}

// The browser animates by itself: React Native's animation code stays out of the first load.
export function Entrance({ from, style, children }: EntranceProps) {
  return (
    <View ref={ENTER[from]} style={style}>
      {children}
    </View>
  )
}
