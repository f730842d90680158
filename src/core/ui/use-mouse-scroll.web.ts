import { useEffect } from 'react'
import type { ScrollView } from 'react-native'

/** How far a hand moves that only means to click, in pixels. */
const SLIP = 6
/** How long a drag has to be to turn the page, in pixels. */
const TURN = 40
/** Turns of the wheel that follow closer than this, in ms, are one movement. */
const WHEEL_PAUSE = 300
/** How long a page glides into its place, in ms. */
const GLIDE = 600

/**
 * Lets a mouse move a sideways scroll view: by dragging and, unless it has pages, by the wheel. The
 * arrow keys are the browser's own, as soon as something in it has the focus.
 */
export function useMouseScroll(scroller: ScrollView | null, isPaged = false) {
  useEffect(() => {
    const node: HTMLElement | undefined = scroller?.getScrollableNode()
    if (!node) return
    const listening = new AbortController()
    followDrag(node, isPaged, listening.signal)
    if (!isPaged) followWheel(node, listening.signal)
    return () => listening.abort()
  }, [scroller, isPaged])
}

function followDrag(node: HTMLElement, isPaged: boolean, signal: AbortSignal) {
  let grip: { x: number; left: number } | undefined
  let isDrag = false
  let gliding: ReturnType<typeof setTimeout> | undefined

  const take = (event: PointerEvent) => {
    const canMove = node.scrollWidth > node.clientWidth
    if (event.pointerType !== 'mouse' || event.button !== 0 || !canMove) return
    grip = { x: event.clientX, left: node.scrollLeft }
  }
  const move = ({ clientX }: PointerEvent) => {
    if (!grip || (!isDrag && Math.abs(clientX - grip.x) < SLIP)) return
    isDrag = true
    clearTimeout(gliding)
    // Snapping is off during the pull, or the browser would pull each step back to the page's edge.
    node.style.scrollSnapType = 'none'
    node.scrollLeft = grip.left + grip.x - clientX
  }
  const release = () => {
    if (grip && isDrag) {
      if (isPaged) turnPage(node, grip.left)
      gliding = setTimeout(() => node.style.removeProperty('scroll-snap-type'), GLIDE)
      // The click that ends a drag follows at once, if there is one.
      setTimeout(() => {
        isDrag = false
      })
    }
    grip = undefined
  }
  const swallowClick = (event: Event) => {
    if (!isDrag) return
    event.preventDefault()
    event.stopPropagation()
  }
  const holdContent = (event: Event) => grip && event.preventDefault()

  node.addEventListener('pointerdown', take, { signal })
  node.addEventListener('dragstart', holdContent, { signal })
  node.addEventListener('selectstart', holdContent, { signal })
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', release, { signal })
  window.addEventListener('click', swallowClick, { signal, capture: true })
}

function turnPage(node: HTMLElement, from: number) {
  const moved = node.scrollLeft - from
  const page = Math.round(from / node.clientWidth) + (Math.abs(moved) < TURN ? 0 : Math.sign(moved))
  // The node's `scrollTo` cannot be used: the scroll view has replaced it by one that takes other
  // options.
  node.scrollBy({ left: page * node.clientWidth - node.scrollLeft, behavior: 'smooth' })
}

function followWheel(node: HTMLElement, signal: AbortSignal) {
  // A page that is being scrolled goes on when the strip passes under the pointer.
  let pageMovedAt = Number.NEGATIVE_INFINITY
  const notePage = (event: WheelEvent) => {
    if (!node.contains(event.target as Node)) pageMovedAt = event.timeStamp
  }
  const turn = (event: WheelEvent) => {
    const { deltaX, deltaY, ctrlKey, timeStamp } = event
    if (ctrlKey || Math.abs(deltaX) >= Math.abs(deltaY)) return
    const room =
      deltaY < 0 ? node.scrollLeft : node.scrollWidth - node.clientWidth - node.scrollLeft
    if (room < 1 || timeStamp - pageMovedAt < WHEEL_PAUSE) {
      pageMovedAt = room < 1 ? pageMovedAt : timeStamp
      return
    }
    event.preventDefault()
    node.scrollLeft += deltaY
  }
  window.addEventListener('wheel', notePage, { signal, capture: true, passive: true })
  node.addEventListener('wheel', turn, { signal, passive: false })
}
