import { useIsFocused } from 'expo-router'
import { type ReactElement, useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { useTicker } from '../use-ticker'
import { Press } from './press'
import { useMouseScroll } from './use-mouse-scroll'
import { useReducedMotion } from './use-reduced-motion'

type Props = {
  /** Names the whole for screen readers. */
  label: string
  /** One element a page, each with a key. They fill the width. */
  pages: ReactElement[]
  height: number
  /** The next page follows by itself, but never out of sight or for who wants less movement. */
  autoPlay?: boolean
  /** Seconds until the next page follows: 3 where this is not above 0. */
  interval?: number
  /** The radius of the pages' corners. */
  radius?: number
  /** The marks lie on the pages, white and not tappable, instead of below them. */
  marksInside?: boolean
}

/** Pages side by side, turned by a swipe or a drag, by a tap on the marks or by themselves. */
export function Carousel({
  label,
  pages,
  height,
  autoPlay = false,
  interval,
  radius = 0,
  marksInside = false,
}: Props) {
  const count = pages.length
  const [scroller, setScroller] = useState<ScrollView | null>(null)
  useMouseScroll(scroller, true)
  const [width, setWidth] = useState(0)
  const [position, setPosition] = useState(0)
  const page = Math.min(position, count - 1)

  const isFocused = useIsFocused()
  const isCalm = useReducedMotion()
  // A page must not slip away from under the finger or the mouse.
  const isHeld = useRef(false)
  const hold = () => {
    isHeld.current = true
  }
  const release = () => {
    isHeld.current = false
  }

  const seconds = Number(interval) > 0 ? Number(interval) : 3
  const isRunning = autoPlay && count > 1 && width > 0 && isFocused && !isCalm
  // Each page gets its whole time, also one that was turned to by hand.
  const turn = () => {
    if (!isHeld.current) scroller?.scrollTo({ x: ((page + 1) % count) * width, animated: true })
  }
  useTicker(isRunning && seconds * 1000, turn, page)

  return (
    <View
      role="group"
      aria-label={label}
      onPointerEnter={hold}
      onPointerLeave={release}
      // A width of 0 is a screen under another one in a browser: the pages stay as they are.
      onLayout={({ nativeEvent: { layout } }) => layout.width > 0 && setWidth(layout.width)}
    >
      <View className="overflow-hidden" style={{ height, borderRadius: radius }}>
        {width === 0 ? (
          pages[0]
        ) : (
          <ScrollView
            ref={setScroller}
            testID="pager"
            // The arrow keys turn a carousel that has no marks to press.
            tabIndex={marksInside && count > 1 ? 0 : undefined}
            horizontal
            pagingEnabled
            showsHorizontalScrollIndicator={false}
            keyboardShouldPersistTaps="handled"
            scrollEventThrottle={50}
            onScrollBeginDrag={hold}
            onScrollEndDrag={release}
            onScroll={({ nativeEvent: { contentOffset, layoutMeasurement } }) => {
              if (layoutMeasurement.width === 0) return
              const at = Math.round(contentOffset.x / layoutMeasurement.width)
              setPosition(Math.max(0, Math.min(at, count - 1)))
            }}
          >
            {pages.map((content) => (
              <View key={content.key} style={{ width, height }}>
                {content}
              </View>
            ))}
          </ScrollView>
        )}
      </View>

      {count > 1 && (
        <View
          role={marksInside ? undefined : 'tablist'}
          className={`flex-row flex-wrap justify-center ${marksInside ? 'absolute inset-x-0 bottom-1 gap-1' : '-mb-4'}`}
          style={{ pointerEvents: marksInside ? 'none' : 'auto' }}
        >
          {pages.map(({ key }, index) => {
            const isCurrent = index === page
            const look = marksInside
              ? `h-1 ${isCurrent ? 'w-3 bg-white' : 'w-1 bg-white/60'}`
              : `h-1 ${isCurrent ? 'bg-brand' : 'bg-brand/25'}`
            const mark = <View key={key} className={`rounded-full ${look}`} />
            if (marksInside) return mark
            return (
              <Press
                key={key}
                label={`第 ${index + 1} 页，共 ${count} 页`}
                role="tab"
                aria-selected={isCurrent}
                onPress={() => scroller?.scrollTo({ x: index * width, animated: !isCalm })}
                className="px-1 pt-3"
              >
                {mark}
              </Press>
            )
          })}
        </View>
      )}
    </View>
  )
}
