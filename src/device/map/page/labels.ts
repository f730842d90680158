import type { Pin } from './plain-map'
import { put } from './put'

type Box = Pin['box']

const areApart = (a: Box, b: Box) =>
  a.x >= b.x + b.width || b.x >= a.x + a.width || a.y >= b.y + b.height || b.y >= a.y + a.height

/**
 * Moves labels apart. Each takes the first side of its pin where it covers no other label and no
 * pin. One that finds none is left out until the map is enlarged: a tap on its pin still tells it.
 */
export function partLabels(pins: Pin[]) {
  const taken = pins.map(({ box }) => box)
  // All are measured before one is moved, or the page would be laid out anew for each.
  const sizes = pins.map(({ label }) => ({ width: label.offsetWidth, height: label.offsetHeight }))
  pins.forEach(({ label, box }, at) => {
    const { width, height } = sizes[at]!
    const middle = (box.width - width) / 2
    const sides = [
      { x: middle, y: box.height },
      { x: box.width, y: 4 },
      { x: -width, y: 4 },
      { x: middle, y: -height },
      { x: middle, y: box.height + height },
    ]
    const side = sides.find(({ x, y }) => {
      const place = { x: box.x + x, y: box.y + y, width, height }
      return taken.every((other) => areApart(place, other))
    })
    label.style.opacity = side ? '1' : '0'
    if (!side) return
    taken.push({ x: box.x + side.x, y: box.y + side.y, width, height })
    put(label, side)
  })
}
