import type { PlainMap } from './plain-map'
import type { Pixel } from './projection'

const pointOf = ({ clientX: x, clientY: y }: MouseEvent): Pixel => ({ x, y })

/** The middle of one or two fingers, and how far they are apart. */
function gripOf(fingers: Pixel[]) {
  const [a = { x: 0, y: 0 }, b = a] = fingers
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, width: Math.hypot(a.x - b.x, a.y - b.y) }
}

/** Lets one finger or the mouse move the map, and two fingers or the wheel change its scale. */
export function followFingers(map: PlainMap) {
  const { box } = map
  const fingers = new Map<number, Pixel>()
  let hasMoved = false

  box.addEventListener('pointerdown', (event) => {
    if (fingers.size === 0) hasMoved = false
    fingers.set(event.pointerId, pointOf(event))
  })
  box.addEventListener('pointermove', (event) => {
    const last = fingers.get(event.pointerId)
    if (!last) return
    const point = pointOf(event)
    // A tap is never quite still.
    if (!hasMoved && Math.hypot(point.x - last.x, point.y - last.y) < 6) return
    hasMoved = true
    box.setPointerCapture(event.pointerId)
    const before = gripOf([...fingers.values()])
    fingers.set(event.pointerId, point)
    const after = gripOf([...fingers.values()])
    map.moveBy(after.x - before.x, after.y - before.y)
    if (before.width && after.width) {
      map.zoomAt(after, map.zoom + Math.log2(after.width / before.width))
    }
  })
  const release = (event: PointerEvent) => {
    if (fingers.delete(event.pointerId) && fingers.size === 0 && hasMoved) map.emit('panend', {})
  }
  box.addEventListener('pointerup', release)
  box.addEventListener('pointercancel', release)

  const dropClickOfMove = (event: Event) => {
    if (hasMoved) event.stopPropagation()
  }
  box.addEventListener('click', dropClickOfMove, true)
  box.addEventListener('click', (event) => map.emit('click', { originalEvent: event }))
  box.addEventListener('dblclick', (event) => map.zoomAt(pointOf(event), map.zoom + 1))
  box.addEventListener('wheel', (event) => {
    event.preventDefault()
    map.zoomAt(pointOf(event), map.zoom - event.deltaY / 300)
  })
}
