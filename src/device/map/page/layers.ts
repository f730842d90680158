import { Emitter } from './emitter'
import { metre } from './grid'
import type { Layer, Pin, PlainMap } from './plain-map'
import type { LatLng, Pixel } from './projection'
import { put } from './put'

abstract class Overlay<Events extends object = object> extends Emitter<Events> implements Layer {
  protected readonly element = document.createElement('div')
  private map: PlainMap | null = null
  pins: Pin[] = []

  constructor(className: string) {
    super()
    this.element.className = className
  }
  abstract draw(map: PlainMap): void

  setMap(map: PlainMap | null) {
    this.map?.layers.delete(this)
    this.element.remove()
    this.map = map
    if (!map) return this
    map.layers.add(this)
    map.box.append(this.element)
    map.draw()
    return this
  }
}

/** What a layer is made of. The map service wants an `id`, which is not needed here. */
type Options<Style, Geometry> = {
  id: string
  map: PlainMap
  styles: Record<string, Style>
  geometries: (Geometry & { id: string; styleId: string })[]
}

type MarkerLook = { src: string; width: number; height: number; anchor: Pixel; direction: 'bottom' }

export class MarkerStyle {
  constructor(readonly look: MarkerLook) {}
}

type Marker<Properties> = { position: LatLng; content: string; properties: Properties }
type MarkerClick<Properties> = { click: { geometry: Marker<Properties> } }

export class MultiMarker<Properties> extends Overlay<MarkerClick<Properties>> {
  private isStopping = false
  private readonly markers

  constructor({ map, styles, geometries }: Options<MarkerStyle, Marker<Properties>>) {
    super('pins')
    this.markers = geometries.map((geometry) => this.add(geometry, styles[geometry.styleId]!.look))
    this.pins = this.markers.map(({ pin }) => pin)
    this.setMap(map)
  }
  private add(geometry: Marker<Properties>, { src, width, height, anchor }: MarkerLook) {
    const button = this.element.appendChild(document.createElement('button'))
    const picture = button.appendChild(new Image(width, height))
    picture.src = src
    picture.alt = ''
    const label = button.appendChild(document.createElement('span'))
    label.textContent = geometry.content
    button.addEventListener('click', (event) => {
      if (this.isStopping) event.stopPropagation()
      this.emit('click', { geometry })
    })
    return { button, geometry, anchor, pin: { label, box: { x: 0, y: 0, width, height } } }
  }
  setStopPropagation(isStopping: boolean) {
    this.isStopping = isStopping
    return this
  }
  draw(map: PlainMap) {
    for (const { button, geometry, anchor, pin } of this.markers) {
      const { x, y } = map.pixelOf(geometry.position)
      // Whole pixels, so that a label beside its own pin never counts as lying on it.
      Object.assign(pin.box, { x: Math.round(x - anchor.x), y: Math.round(y - anchor.y) })
      put(button, pin.box)
    }
  }
}

type CircleLook = { color: string; showBorder: true; borderColor: string; borderWidth: number }

export class CircleStyle {
  constructor(readonly look: CircleLook) {}
}

type Circle = { center: LatLng; radius: number }

export class MultiCircle extends Overlay {
  private readonly circles

  constructor({ map, styles, geometries }: Options<CircleStyle, Circle>) {
    super('circles')
    this.circles = geometries.map(({ styleId, center, radius }) => {
      const { color, borderColor, borderWidth } = styles[styleId]!.look
      const disc = this.element.appendChild(document.createElement('div'))
      disc.style.background = color
      disc.style.border = `${borderWidth}px solid ${borderColor}`
      return { disc, center, radius }
    })
    this.setMap(map)
  }
  draw(map: PlainMap) {
    for (const { disc, center, radius } of this.circles) {
      const pixels = radius * metre(map, center.lat)
      const { x, y } = map.pixelOf(center)
      disc.style.width = disc.style.height = `${2 * pixels}px`
      put(disc, { x: x - pixels, y: y - pixels })
    }
  }
}

type Bubble = {
  map: PlainMap
  position: LatLng
  offset: Pixel
  /** The bubble's markup. `enableCustom` keeps the map service from drawing a frame around it. */
  content: string
  enableCustom: true
}

export class InfoWindow extends Overlay {
  private readonly position
  private readonly offset

  constructor({ map, position, offset, content }: Bubble) {
    super('bubble')
    this.position = position
    this.offset = offset
    this.element.appendChild(document.createElement('div')).innerHTML = content
    // A tap on the bubble is none on the map.
    this.element.addEventListener('click', (event) => event.stopPropagation())
    this.setMap(map)
  }
  destroy() {
    this.setMap(null)
  }
  draw(map: PlainMap) {
    const { x, y } = map.pixelOf(this.position)
    put(this.element, { x: x + this.offset.x, y: y + this.offset.y })
  }
}
