import { useLayoutEffect, useRef } from 'react'
import type { GestureResponderEvent } from 'react-native'

/** How long nobody can have seen yet what has just come under the finger, in ms. */
const UNSEEN = 600
/** The same for the next row of a list, which looks like the one that has left. */
const UNSEEN_ROW = 1500
/** How soon the second tap of a double tap follows, in ms. */
export const DOUBLE_TAP = 300
/** How far apart two presses at one place may be, in points: a fingertip. */
const SAME_PLACE = 40
/** The same for a mouse, which moves only when somebody moves it: to the first entry of a menu. */
const SAME_POINT = 8

/** What a press tells of itself: `detail` and `pointerType` in browsers only. */
type Touch = { pageX?: number; pageY?: number; detail?: number; pointerType?: string }
/** A control since it stands there and says what it says. `gone` is 0 while it does. */
type Control = { words: string; since: number; gone: number; closes: boolean }
type Pressed = { on: Control; words: string; x: number; y: number; at: number; again: number }

/** The last press that counted, and when the finger last came back to its place. */
let last: Pressed | undefined

/**
 * Whether a press is meant for the control that it meets. It is not when that control has only just
 * taken the place of what was pressed there: a sheet or a dialog rose, the next page came, the row
 * below moved up. A second tap would end a service that nobody wanted to end.
 */
function isMeant(on: Control, event: GestureResponderEvent | undefined, inRow: boolean) {
  const { pageX: x, pageY: y, detail, pointerType }: Touch = event?.nativeEvent ?? {}
  // Keyboards and screen readers press what they have read out, not a place: browsers count no
  // clicks then.
  if (x === undefined || y === undefined || detail === 0) {
    last = undefined
    return true
  }
  const at = Date.now()
  const reach = pointerType === 'mouse' ? SAME_POINT : SAME_PLACE
  if (last && Math.hypot(x - last.x, y - last.y) <= reach) {
    const saysOther = on.words !== last.words
    const isOther = on !== last.on || saysOther
    const came = Math.max(on.since, last.on.gone)
    const unseen = inRow && !saysOther ? UNSEEN_ROW : UNSEEN
    // A phone may set its clock back.
    const isWithin = (ms: number, since: number) => Math.abs(at - since) < ms
    // Who goes on tapping sees in the end what has risen, but not that one row has replaced another.
    const isSeen = on.since >= last.at && !isWithin(UNSEEN_ROW, came)
    // What closes uncovers what has been seen before: people go back, and back again.
    const isHasty = last.on.closes
      ? isWithin(DOUBLE_TAP, last.at)
      : isWithin(unseen, came) || (!isSeen && isWithin(UNSEEN, last.again))
    if (isOther && came >= last.at && isHasty) {
      last.again = at
      return false
    }
  }
  last = { on, words: on.words, x, y, at, again: at }
  return true
}

/**
 * Lets a press through that is meant for this control. `name` is what the control says: with other
 * words it is another one, though numbers in them may change. `inRow` marks what each row of a list
 * has, `closes` what does no more than to close what it stands on.
 */
export function useMeantPress(
  onPress: ((event: GestureResponderEvent) => void) | null | undefined,
  name = '',
  { inRow = false, closes = false } = {},
) {
  const words = name.replace(/\d+/g, '')
  const control = useRef<Control>({ words, since: 0, gone: 0, closes })
  useLayoutEffect(() => {
    const { current } = control
    Object.assign(current, { words, since: Date.now(), gone: 0 })
    return () => {
      current.gone = Date.now()
    }
  }, [words])
  return (event: GestureResponderEvent) => {
    if (isMeant(control.current, event, inRow)) onPress?.(event)
  }
}
