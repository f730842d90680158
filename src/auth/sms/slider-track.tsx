import { useRef } from 'react'
import { type GestureResponderEvent, Platform, View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { palette, shadows } from '@/core/ui/theme'
import {
  clampThumb,
  type Gap,
  type PuzzleSize,
  pieceLeft,
  placeInWords,
  THUMB,
} from './slider-geometry'

type Props = {
  size: PuzzleSize
  gap?: Gap
  scale: number
  /** The thumb's distance from the track's start, in picture units. */
  thumb: number
  verified: boolean
  locked: boolean
  onMove: (thumb: number) => void
  onDragging: (isDragging: boolean) => void
  onRelease: (thumb: number) => void
}

/** A touch that hardly moves is no attempt. */
const STILL = 4
/** The thumb's way at one press of an arrow key. */
const KEY_STEP = 8
const ACTIONS = [{ name: 'increment' }, { name: 'decrement' }, { name: 'activate' }]

export function SliderTrack(props: Props) {
  const { size, gap, scale, thumb, verified, locked, onMove, onDragging, onRelease } = props
  const touchedAt = useRef(0)
  const left = pieceLeft(size, thumb)

  const moved = ({ nativeEvent }: GestureResponderEvent) => nativeEvent.pageX - touchedAt.current
  const drag = {
    onStartShouldSetResponder: () => !locked,
    onResponderGrant(event: GestureResponderEvent) {
      touchedAt.current = event.nativeEvent.pageX
      onDragging(true)
      // Keeps a scroll view around from taking the gesture over.
      return true
    },
    onResponderMove: (event: GestureResponderEvent) =>
      onMove(clampThumb(size, moved(event) / scale)),
    onResponderRelease(event: GestureResponderEvent) {
      const distance = moved(event)
      const released = clampThumb(size, distance / scale)
      onDragging(false)
      onMove(released)
      if (Math.abs(distance) >= STILL) onRelease(released)
    },
    onResponderTerminationRequest: () => false,
    onResponderTerminate: () => onDragging(false),
  }

  /**
   * Moves the piece for those who cannot drag. Says whether the key or action was one that does.
   */
  function steer(action: string) {
    if (locked) return false
    if (/^(ArrowRight|increment)$/.test(action)) onMove(clampThumb(size, thumb + KEY_STEP))
    else if (/^(ArrowLeft|decrement)$/.test(action)) onMove(clampThumb(size, thumb - KEY_STEP))
    else if (/^(Enter| |activate)$/.test(action)) onRelease(thumb)
    else return false
    return true
  }

  return (
    <View
      testID="captcha-slider"
      {...drag}
      accessible
      role="slider"
      tabIndex={0}
      aria-label="拖动滑块完成拼图"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round((100 * left) / size.sliderWidth)}
      aria-valuetext={placeInWords(left, gap)}
      aria-disabled={locked}
      accessibilityActions={ACTIONS}
      onAccessibilityAction={({ nativeEvent }) => steer(nativeEvent.actionName)}
      {...(Platform.OS === 'web' && {
        onKeyDown: (event: { key: string; preventDefault: () => void }) => {
          if (steer(event.key)) event.preventDefault()
        },
      })}
      className="self-center rounded-full bg-line web:cursor-grab web:touch-none web:select-none"
      style={{ width: size.sliderWidth * scale, height: THUMB }}
    >
      {thumb > 0 || verified ? (
        <View
          className="absolute inset-y-0 left-0 rounded-full bg-info-soft"
          style={[
            { width: thumb * scale + THUMB },
            verified && { backgroundColor: palette.puzzle },
          ]}
        />
      ) : (
        <WayToGo />
      )}
      <Thumb left={thumb * scale} verified={verified} />
    </View>
  )
}

const WayToGo = () => (
  <View className="size-full flex-row items-center justify-center gap-1.5">
    {[0.35, 0.6, 0.85].map((opacity) => (
      <View key={opacity} style={{ opacity }}>
        <Icon name="chevron-right" size={14} tone="muted" />
      </View>
    ))}
  </View>
)

const Thumb = ({ left, verified }: { left: number; verified: boolean }) => (
  <View
    className="absolute top-0 flex-row items-center justify-center gap-1 rounded-full"
    style={{
      left,
      width: THUMB,
      height: THUMB,
      backgroundColor: palette.puzzle,
      boxShadow: shadows.floating,
    }}
  >
    {verified ? (
      <Icon name="check" size={20} tone="surface" />
    ) : (
      [0, 1, 2].map((line) => <View key={line} className="h-4 w-[3px] rounded-full bg-surface" />)
    )}
  </View>
)
