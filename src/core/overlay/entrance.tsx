import { type ReactNode, useEffect, useState } from 'react'
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native'

export type EntranceProps = {
  from: 'faded' | 'below' | 'above' | 'right'
  style?: StyleProp<ViewStyle>
  children?: ReactNode
}

/** How far outside its place the content starts. */
const START = { faded: 0, below: 400, above: -80, right: 400 }

/** Lets its content appear; what closes is gone at once, so nobody waits for it. */
export function Entrance({ from, style, children }: EntranceProps) {
  const [progress] = useState(() => new Animated.Value(0))
  useEffect(() => {
    const animation = Animated.timing(progress, {
      toValue: 1,
      duration: 220,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: true,
    })
    animation.start()
    return () => animation.stop()
  }, [progress])
  const offset = progress.interpolate({ inputRange: [0, 1], outputRange: [START[from], 0] })
  const shift = from === 'right' ? { translateX: offset } : { translateY: offset }
  return (
    <Animated.View
      style={[style, from === 'faded' ? { opacity: progress } : { transform: [shift] }]}
    >
      {children}
    </Animated.View>
  )
}
