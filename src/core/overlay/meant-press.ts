import { useLayoutEffect, useRef } from 'react'
import type { GestureResponderEvent } from 'react-native'

/** How long nobody can have seen yet what has just come under the finger, in ms. */
const UNSEEN = 600
/** How far apart two presses at one place may be, in points: a fingertip. */
const SAME_PLACE = 40
/** People press it several times, and each time it lies below the last one. */
const BACK = '返回'

/** What a press tells of itself: `detail` and `pointerType` in browsers only. */
type Touch = { pageX?: number; pageY?: number; detail?: number; pointerType?: string }
/** A control for as long as it says the same. `left` is 0 while it does. */
type Control = { words: string; came: number; left: number }

/** The last press that counted. */
let last: { on: Control; x: number; y: number; at: number } | undefined

/**
 * Whether a press is meant for the control that it meets. It is not when that has only just come, or
 * was uncovered, where the last press was: a sheet or a dialog rose, the next page came, the row
 * below moved up. A second tap would end a service that nobody wanted to end.
 */
function isMeant(on: Control, event: GestureResponderEvent | undefined) {
  // Screen readers tell no place.
  const { pageX: x = NaN, pageY: y = NaN, detail, pointerType }: Touch = event?.nativeEvent ?? {}
  const at = Date.now()
  // Browsers count the clicks of a mouse, and none of a keyboard: a first one is no second tap.
  const isFirst = detail === 0 || (detail === 1 && pointerType === 'mouse')
  if (!isFirst && last && Math.hypot(x - last.x, y - last.y) <= SAME_PLACE) {
    const came = Math.max(on.came, last.on.left)
    const isBackAgain = on.words === BACK && last.on.words === BACK
    // A phone may set its clock back.
    if (came >= last.at && Math.abs(at - came) < UNSEEN && !isBackAgain) return false
  }
  last = { on, x, y, at }
  return true
}

/**
 * Lets a press through that is meant for this control. `name` is what the control says: with other
 * words it is another one, though numbers in them may change.
 */
export function useMeantPress(
  onPress: ((event: GestureResponderEvent) => void) | null | undefined,
  name = '',
) {
  const words = name.replace(/\d+/g, '')
  const control = useRef<Control>({ words, came: 0, left: 0 })
  useLayoutEffect(() => {
    const shown = { words, came: Date.now(), left: 0 }
    control.current = shown
    return () => {
      shown.left = Date.now()
    }
  }, [words])
  return (event: GestureResponderEvent) => {
    if (isMeant(control.current, event)) onPress?.(event)
  }
}

/**
 * Keeps an action busy until the row that has moved up under the pointer can be seen: called once the
 * list is read again, where the next row's button would do the same without a question.
 */
export const untilSeen = () => new Promise((resolve) => setTimeout(resolve, UNSEEN))
