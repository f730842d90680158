import { Emitter } from './emitter'
import { followFingers } from './fingers'
import { drawGrid } from './grid'
import { partLabels } from './labels'
import { fromSquare, type LatLng, type Pixel, toSquare } from './projection'

const MIN_ZOOM = 3
const MAX_ZOOM = 20

/** A pin as it stands on the map: its box is the picture's. */
export interface Pin {
  label: HTMLElement
  box: Pixel & { width: number; height: number }
}

/** Something that lies on the map and moves with it. */
export interface Layer {
  pins: Pin[]
  draw(map: PlainMap): void
}

type Events = { click: { originalEvent: Event }; panend: object }

export class PlainMap extends Emitter<Events> {
  readonly layers = new Set<Layer>()
  readonly grid: HTMLCanvasElement
  readonly scale: HTMLElement
  zoom: number
  /** The middle of the map, on the square of the whole world. */
  center: Pixel

  constructor(
    readonly box: HTMLElement,
    { center, zoom }: { center: LatLng; zoom: number },
  ) {
    super()
    this.center = toSquare(center)
    this.zoom = zoom
    this.grid = box.appendChild(document.createElement('canvas'))
    this.scale = box.appendChild(document.createElement('div'))
    this.scale.className = 'scale'
    new ResizeObserver(() => this.draw()).observe(box)
    followFingers(this)
  }
  worldSize() {
    return 256 * 2 ** this.zoom
  }
  getCenter() {
    return fromSquare(this.center)
  }
  setCenter(center: LatLng) {
    this.center = toSquare(center)
    this.draw()
  }
  getZoom() {
    return this.zoom
  }
  setZoom(zoom: number) {
    this.zoomAt({ x: this.box.clientWidth / 2, y: this.box.clientHeight / 2 }, zoom)
  }
  moveBy(x: number, y: number) {
    this.center.x -= x / this.worldSize()
    this.center.y = Math.min(1, Math.max(0, this.center.y - y / this.worldSize()))
    this.draw()
  }
  /** Changes the scale. The place under the point stays there. */
  zoomAt(point: Pixel, zoom: number) {
    const x = point.x - this.box.clientWidth / 2
    const y = point.y - this.box.clientHeight / 2
    const before = this.worldSize()
    this.zoom = Math.min(MAX_ZOOM, Math.max(MIN_ZOOM, zoom))
    const growth = this.worldSize() / before - 1
    this.moveBy(-x * growth, -y * growth)
  }
  pixelOf(place: LatLng): Pixel {
    const { x, y } = toSquare(place)
    return {
      x: (x - this.center.x) * this.worldSize() + this.box.clientWidth / 2,
      y: (y - this.center.y) * this.worldSize() + this.box.clientHeight / 2,
    }
  }
  draw() {
    drawGrid(this)
    for (const layer of this.layers) layer.draw(this)
    partLabels([...this.layers].flatMap(({ pins }) => pins))
  }
}
