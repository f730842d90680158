import { cloneElement, isValidElement, type TouchEvent, useState } from 'react'
import { type RefreshControlProps, View } from 'react-native'
import { Spinner } from './spinner'
import { shadows } from './theme'

/** How far the sign has come down when letting go starts the reload, and where it then waits. */
const FAR_ENOUGH = 64
const HIDDEN = -48

/**
 * Reloads when the page is pulled down: browsers draw nothing for the platform's control. Like that
 * one it is put around the scroller, with the scroller's own style. It only watches the finger, so
 * scrolling stays the browser's.
 */
export function RefreshControl({
  refreshing,
  onRefresh,
  enabled = true,
  progressViewOffset = 0,
  style,
  children,
}: RefreshControlProps) {
  const [start, setStart] = useState<{ x: number; y: number } | null>(null)
  const [pull, setPull] = useState(0)

  const watch = {
    onTouchStart(event: TouchEvent) {
      const touch = event.touches[0]
      const canPull = enabled && !refreshing && event.touches.length === 1 && touch && atTop(event)
      setStart(canPull ? { x: touch.clientX, y: touch.clientY } : null)
    },
    onTouchMove(event: TouchEvent) {
      const touch = event.touches[0]
      if (!start || !touch) return
      const down = touch.clientY - start.y
      const isPull = atTop(event) && (pull > 0 || down > Math.abs(touch.clientX - start.x))
      if (isPull) setPull(Math.min(Math.max(0, down) / 2, FAR_ENOUGH * 1.25))
      else letGo()
    },
    onTouchEnd() {
      if (pull >= FAR_ENOUGH) onRefresh?.()
      letGo()
    },
    onTouchCancel: letGo,
  }

  function letGo() {
    setStart(null)
    setPull(0)
  }

  const down = refreshing ? FAR_ENOUGH : pull
  // A spinner that nobody sees would still be built with every screen, and turn all the time.
  const [isInSight, setInSight] = useState(false)
  if (down > 0 && !isInSight) setInSight(true)
  return (
    <View style={[style, AROUND]} {...(watch as object)}>
      {isValidElement<{ style?: unknown }>(children)
        ? cloneElement(children, { style: [children.props.style, INSIDE] })
        : children}
      <div
        role="progressbar"
        aria-label="刷新中..."
        aria-hidden={!refreshing}
        onTransitionEnd={() => setInSight(down > 0)}
        style={{
          position: 'absolute',
          top: progressViewOffset + HIDDEN,
          left: 'calc(50% - 20px)',
          width: 40,
          height: 40,
          borderRadius: 20,
          display: 'grid',
          placeItems: 'center',
          background: 'var(--color-surface)',
          boxShadow: shadows.floating,
          pointerEvents: 'none',
          transform: `translateY(${down}px)`,
          opacity: Math.min(1, down / (FAR_ENOUGH / 2)),
          transition: pull > 0 ? undefined : 'transform 200ms, opacity 200ms',
        }}
      >
        {isInSight && <Spinner />}
      </div>
    </View>
  )
}

// The style is the scroller's and would count twice: outside it only places, inside it only draws.
const AROUND = { overflowX: 'hidden', overflowY: 'hidden', padding: 0, borderWidth: 0 } as object
// Some browsers have a pull of their own, which loads the whole page anew.
const INSIDE = { margin: 0, overscrollBehaviorY: 'contain' }

/** Whether nothing between the finger and this control is scrolled down. */
function atTop(event: TouchEvent) {
  for (
    let node = event.target as Element | null;
    node && node !== event.currentTarget;
    node = node.parentElement
  ) {
    if (node.scrollTop > 0) return false
  }
  return true
}
