import { useEffect } from 'react'

/** How soon the second half of a double click follows, in ms. */
const DOUBLE_CLICK = 300
/**
 * How near two taps are a double one, in points. Phones call them so even when a row lies between
 * them.
 */
const SAME_PLACE = 24

/**
 * Drops the second half of a double click when it would meet something new: both belong to what the
 * first one met. `meant-press` judges the buttons, and this all else that a click does: it marks
 * text, follows a link, opens a tab. Browsers also call slower clicks double. Those only mark no
 * text, for people press "返回" as fast.
 */
export function useFirstAim() {
  useEffect(() => {
    let aim = { met: null as Element | null, x: 0, y: 0, at: 0 }
    function judge(event: MouseEvent) {
      const { clientX: x, clientY: y, timeStamp: at } = event
      const met = (event.target as Element).closest('[tabindex], a, button')
      const isElsewhere = Math.hypot(x - aim.x, y - aim.y) > SAME_PLACE
      const isSlow = event.type === 'click' && at - aim.at >= DOUBLE_CLICK
      if (event.detail <= 1 || isElsewhere || isSlow) aim = { met, x, y, at }
      else if (met !== aim.met) {
        event.stopImmediatePropagation()
        event.preventDefault()
      }
    }
    // A held key repeats, and the focus goes on to the next row, to the next dialog.
    let pressed: EventTarget | null = null
    function judgeKey(event: KeyboardEvent) {
      if (!event.repeat) pressed = event.target
      else if (event.key === 'Enter' && event.target !== pressed) event.preventDefault()
    }
    document.addEventListener('keydown', judgeKey, true)
    // The selection goes with the press, or the browser would mark the new screen's text.
    const halves = ['mousedown', 'click'] as const
    for (const half of halves) document.addEventListener(half, judge, true)
    return () => {
      document.removeEventListener('keydown', judgeKey, true)
      for (const half of halves) document.removeEventListener(half, judge, true)
    }
  }, [])
}
