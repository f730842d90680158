import { type ReactNode, useEffect, useState } from 'react'
import { Animated } from 'react-native'

/** Fades its content down and up again, for as long as it is there. */
export function Pulse({ children }: { children: ReactNode }) {
  const [opacity] = useState(() => new Animated.Value(1))
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: 480, useNativeDriver: true })
    const animation = Animated.loop(Animated.sequence([to(0.35), to(1)]))
    animation.start()
    return () => animation.stop()
  }, [opacity])
  return <Animated.View style={{ opacity }}>{children}</Animated.View>
}
