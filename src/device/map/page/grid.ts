import type { PlainMap } from './plain-map'

const EQUATOR = 40075016.7
const SMALLEST_CELL = 56

/** The pixels of a metre at that latitude. */
export const metre = (map: PlainMap, lat: number) =>
  map.worldSize() / (EQUATOR * Math.cos((lat * Math.PI) / 180))

/** Draws lines that show the scale, which is written beside them. */
export function drawGrid(map: PlainMap) {
  const { clientWidth: width, clientHeight: height } = map.box
  const sharpness = window.devicePixelRatio || 1
  map.grid.width = width * sharpness
  map.grid.height = height * sharpness
  const pen = map.grid.getContext('2d')!
  pen.scale(sharpness, sharpness)

  // The same for a whole degree of latitude: the grid must keep still while the map is moved.
  const pixels = metre(map, Math.round(map.getCenter().lat))
  const power = 10 ** Math.floor(Math.log10(SMALLEST_CELL / pixels))
  const metres = [1, 2, 5, 10]
    .map((step) => step * power)
    .find((length) => length * pixels >= SMALLEST_CELL)!
  const cell = metres * pixels
  const first = (middle: number, size: number) =>
    (((size / 2 - middle * map.worldSize()) % cell) + cell) % cell
  pen.strokeStyle = getComputedStyle(map.grid).color
  pen.beginPath()
  for (let x = first(map.center.x, width); x < width; x += cell) {
    pen.moveTo(x, 0)
    pen.lineTo(x, height)
  }
  for (let y = first(map.center.y, height); y < height; y += cell) {
    pen.moveTo(0, y)
    pen.lineTo(width, y)
  }
  pen.stroke()
  map.scale.textContent = `每格 ${metres < 1000 ? `${metres} 米` : `${metres / 1000} 公里`}`
}
