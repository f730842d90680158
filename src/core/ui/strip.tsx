import { useState } from 'react'
import { ScrollView, type ScrollViewProps } from 'react-native'
import { useMouseScroll } from './use-mouse-scroll'

/** A row that is wider than the screen. Finger, mouse, wheel and arrow keys move it sideways. */
export function Strip({ style, ...props }: Omit<ScrollViewProps, 'horizontal'>) {
  const [scroller, setScroller] = useState<ScrollView | null>(null)
  useMouseScroll(scroller)
  return (
    <ScrollView
      ref={setScroller}
      horizontal
      showsHorizontalScrollIndicator={false}
      // A class would lose against the scroll view's own style in browsers.
      style={[{ flexGrow: 0 }, style]}
      {...props}
    />
  )
}
