import { colors, palette } from '@/core/ui/theme'

/**
 * A plain map for places without the map service: pins, bubble and circle over a grid that shows
 * the scale. It answers to those names of the service's web SDK that the map page uses.
 */
export const LOCAL_MAP_SCRIPT = `
window.TMap = (() => {
  const EQUATOR = 40075016.7
  const MIN_ZOOM = 3
  const MAX_ZOOM = 20

  class LatLng {
    constructor(lat, lng) {
      this.lat = lat
      this.lng = lng
    }
    getLat() {
      return this.lat
    }
    getLng() {
      return this.lng
    }
  }

  // Web Mercator: the whole world is a square with sides of 1.
  function toSquare({ lat, lng }) {
    const sin = Math.sin((lat * Math.PI) / 180)
    return { x: lng / 360 + 0.5, y: 0.5 - Math.log((1 + sin) / (1 - sin)) / (4 * Math.PI) }
  }
  const fromSquare = ({ x, y }) =>
    new LatLng((Math.atan(Math.sinh(Math.PI * (1 - 2 * y))) * 180) / Math.PI, (x - 0.5) * 360)

  /** The pixels of a metre at that latitude. */
  const metre = (map, lat) => map.worldSize() / (EQUATOR * Math.cos((lat * Math.PI) / 180))

  class Emitter {
    listeners = []
    on(name, listener) {
      this.listeners.push({ name, listener })
      return this
    }
    emit(name, event) {
      for (const one of this.listeners) if (one.name === name) one.listener(event)
    }
  }

  class PlainMap extends Emitter {
    overlays = new Set()
    constructor(box, { center, zoom }) {
      super()
      this.box = box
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
    setCenter(center) {
      this.center = toSquare(center)
      this.draw()
    }
    getZoom() {
      return this.zoom
    }
    setZoom(zoom) {
      this.zoomAt({ x: this.box.clientWidth / 2, y: this.box.clientHeight / 2 }, zoom)
    }
    moveBy(x, y) {
      this.center.x -= x / this.worldSize()
      this.center.y = Math.min(1, Math.max(0, this.center.y - y / this.worldSize()))
      this.draw()
    }
    /** The place under the point stays there. */
    zoomAt(point, zoom) {
      const x = point.x - this.box.clientWidth / 2
      const y = point.y - this.box.clientHeight / 2
      const before = this.worldSize()
      this.zoom = Math.min(MAX_ZOOM, Math.max(MIN_ZOOM, zoom))
      const growth = this.worldSize() / before - 1
      this.moveBy(-x * growth, -y * growth)
    }
    pixelOf(place) {
      const { x, y } = toSquare(place)
      return {
        x: (x - this.center.x) * this.worldSize() + this.box.clientWidth / 2,
        y: (y - this.center.y) * this.worldSize() + this.box.clientHeight / 2,
      }
    }
    draw() {
      drawGrid(this)
      for (const overlay of this.overlays) overlay.draw()
      partLabels(this)
    }
  }

  /**
   * A label takes the first side of its pin where it covers no other label and no pin. One that
   * finds none is left out until the map is enlarged: a tap on its pin still tells it.
   */
  function partLabels(map) {
    const pins = [...map.overlays].flatMap((overlay) => overlay.pins || [])
    const taken = pins.map(({ box }) => box)
    const isFree = (a) =>
      taken.every((b) => a.x >= b.x + b.w || b.x >= a.x + a.w || a.y >= b.y + b.h || b.y >= a.y + a.h)
    const sizes = pins.map(({ label }) => ({ w: label.offsetWidth, h: label.offsetHeight }))
    pins.forEach(({ label, box }, at) => {
      const { w, h } = sizes[at]
      const middle = (box.w - w) / 2
      const sides = [[middle, box.h], [box.w, 4], [-w, 4], [middle, -h], [middle, box.h + h]]
      const place = sides.map(([x, y]) => ({ x: box.x + x, y: box.y + y, w, h })).find(isFree)
      label.style.opacity = place ? 1 : 0
      if (!place) return
      taken.push(place)
      put(label, { x: place.x - box.x, y: place.y - box.y })
    })
  }

  function drawGrid(map) {
    const { clientWidth: width, clientHeight: height } = map.box
    const sharpness = window.devicePixelRatio || 1
    map.grid.width = width * sharpness
    map.grid.height = height * sharpness
    const pen = map.grid.getContext('2d')
    pen.scale(sharpness, sharpness)

    // The same for a whole degree of latitude: the grid must keep still while the map is moved.
    const pixels = metre(map, Math.round(map.getCenter().lat))
    const power = 10 ** Math.floor(Math.log10(56 / pixels))
    const metres = [1, 2, 5, 10].map((step) => step * power).find((step) => step * pixels >= 56)
    const cell = metres * pixels
    const first = (middle, size) => (((size / 2 - middle * map.worldSize()) % cell) + cell) % cell
    pen.strokeStyle = '${palette.mapGrid}'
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
    map.scale.textContent = '每格 ' + (metres < 1000 ? metres + ' 米' : metres / 1000 + ' 公里')
  }

  /** One finger or the mouse moves the map, two fingers or the wheel change its scale. */
  function followFingers(map) {
    const { box } = map
    const fingers = new Map()
    let hasMoved = false
    const pointOf = ({ clientX: x, clientY: y }) => ({ x, y })
    const grip = () => {
      const [a, b = a] = [...fingers.values()]
      return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, width: Math.hypot(a.x - b.x, a.y - b.y) }
    }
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
      const before = grip()
      fingers.set(event.pointerId, point)
      const after = grip()
      map.moveBy(after.x - before.x, after.y - before.y)
      if (before.width && after.width) {
        map.zoomAt(after, map.zoom + Math.log2(after.width / before.width))
      }
    })
    const release = (event) => {
      if (fingers.delete(event.pointerId) && fingers.size === 0 && hasMoved) map.emit('panend')
    }
    box.addEventListener('pointerup', release)
    box.addEventListener('pointercancel', release)
    box.addEventListener(
      'click',
      (event) => {
        if (hasMoved) event.stopPropagation()
      },
      true,
    )
    box.addEventListener('click', (event) => map.emit('click', { originalEvent: event }))
    box.addEventListener('dblclick', (event) => map.zoomAt(pointOf(event), map.zoom + 1))
    box.addEventListener('wheel', (event) => {
      event.preventDefault()
      map.zoomAt(pointOf(event), map.zoom - event.deltaY / 300)
    })
  }

  class Overlay extends Emitter {
    constructor(className) {
      super()
      this.element = document.createElement('div')
      this.element.className = className
    }
    setMap(map) {
      if (this.map) this.map.overlays.delete(this)
      this.element.remove()
      this.map = map
      if (!map) return this
      map.overlays.add(this)
      map.box.append(this.element)
      map.draw()
      return this
    }
  }

  const put = (element, { x, y }) => {
    element.style.transform = 'translate(' + x + 'px,' + y + 'px)'
  }

  class MultiMarker extends Overlay {
    constructor({ map, styles, geometries }) {
      super('pins')
      this.pins = geometries.map((geometry) => this.pin(geometry, styles[geometry.styleId]))
      this.setMap(map)
    }
    pin(geometry, { src, width, height, anchor }) {
      const element = this.element.appendChild(document.createElement('button'))
      const picture = element.appendChild(new Image(width, height))
      picture.src = src
      picture.alt = ''
      const label = element.appendChild(document.createElement('span'))
      label.textContent = geometry.content
      element.addEventListener('click', (event) => {
        if (this.isStopping) event.stopPropagation()
        this.emit('click', { geometry, latLng: geometry.position, originalEvent: event })
      })
      return { element, label, geometry, anchor, width, height }
    }
    setStopPropagation(isStopping) {
      this.isStopping = isStopping
      return this
    }
    draw() {
      for (const pin of this.pins) {
        const { x, y } = this.map.pixelOf(pin.geometry.position)
        // Whole pixels, so that a label beside its own pin never counts as lying on it.
        const corner = { x: Math.round(x - pin.anchor.x), y: Math.round(y - pin.anchor.y) }
        pin.box = { ...corner, w: pin.width, h: pin.height }
        put(pin.element, corner)
      }
    }
  }

  class MultiCircle extends Overlay {
    constructor({ map, styles, geometries }) {
      super('circles')
      this.circles = geometries.map((geometry) => {
        const { color, borderColor, borderWidth } = styles[geometry.styleId]
        const element = this.element.appendChild(document.createElement('div'))
        element.style.background = color
        element.style.border = borderWidth + 'px solid ' + borderColor
        return { element, geometry }
      })
      this.setMap(map)
    }
    draw() {
      for (const { element, geometry } of this.circles) {
        const radius = geometry.radius * metre(this.map, geometry.center.lat)
        const { x, y } = this.map.pixelOf(geometry.center)
        element.style.width = element.style.height = 2 * radius + 'px'
        put(element, { x: x - radius, y: y - radius })
      }
    }
  }

  class InfoWindow extends Overlay {
    constructor({ map, position, offset, content }) {
      super('bubble')
      this.position = position
      this.offset = offset
      this.card = this.element.appendChild(document.createElement('div'))
      this.card.innerHTML = content
      // A tap on the bubble is none on the map.
      this.element.addEventListener('click', (event) => event.stopPropagation())
      this.setMap(map)
    }
    destroy() {
      this.setMap(null)
    }
    draw() {
      const { x, y } = this.map.pixelOf(this.position)
      put(this.element, { x: x + this.offset.x, y: y + this.offset.y })
    }
  }

  class Style {
    constructor(options) {
      Object.assign(this, options)
    }
  }

  return {
    Map: PlainMap,
    LatLng,
    MultiMarker,
    MarkerStyle: Style,
    MultiCircle,
    CircleStyle: Style,
    InfoWindow,
  }
})()
`

export const LOCAL_MAP_STYLE = `
#map { position: relative; touch-action: none; user-select: none; -webkit-user-select: none;
  background: ${palette.mapGround}; cursor: grab }
#map:active { cursor: grabbing }
canvas { position: absolute; inset: 0; width: 100%; height: 100% }
.scale { position: absolute; left: 8px; bottom: 8px; padding: 2px 8px; border-radius: 8px;
  background: ${palette.mapScaleGround}; font-size: 13px; line-height: 18px; color: ${colors.muted} }
.circles, .pins, .bubble { position: absolute; top: 0; left: 0 }
.circles div { position: absolute; box-sizing: border-box; border-radius: 50%; pointer-events: none }
.pins button { position: absolute; padding: 0; border: 0; background: none; cursor: pointer;
  -webkit-tap-highlight-color: transparent }
.pins button::before { content: ""; position: absolute; inset: -6px -10px }
.pins img { display: block; pointer-events: none }
.pins span { position: absolute; top: 0; left: 0; max-width: 120px; overflow: hidden;
  padding: 0 2px; white-space: nowrap; text-overflow: ellipsis; font-size: 13px;
  line-height: 16px; color: ${colors.ink}; pointer-events: none;
  text-shadow: 0 0 3px ${palette.white}, 0 0 3px ${palette.white}, 0 0 3px ${palette.white} }
.pins { z-index: 1 }
.bubble { z-index: 2 }
.bubble > div { position: absolute; bottom: 0; transform: translateX(-50%); cursor: default }
`
