import type { MapCommand, MapMarker, MapPageMessage } from '../use-map-page'
import type { MapService } from './plain-service'

/**
 * The script of the map page. It drives the map service's web SDK (`TMap`) or, without a key, the
 * plain map that answers to the same names. The app calls `mapCommand` with JSON texts.
 */
const page = window as typeof window & {
  TMap?: MapService
  mapCommand: (text: string) => void
  /**
   * The bridge to the app, which only phones have; in browsers the app is the page around this one.
   */
  ReactNativeWebView?: { postMessage: (text: string) => void }
}

type Pin = Required<MapMarker>

const START = { lat: 29.56301, lng: 106.55156 }

function post(message: MapPageMessage) {
  const text = JSON.stringify(message)
  if (page.ReactNativeWebView) page.ReactNativeWebView.postMessage(text)
  else if (parent !== window) parent.postMessage(text, '*')
}

/** Reads a colour of the page by its name: the map service takes only values. */
const colorOf = (name: `--${string}`) =>
  getComputedStyle(document.documentElement).getPropertyValue(name).trim()

function line(text: string, style: string) {
  const element = document.createElement('div')
  element.style.cssText = `overflow-wrap:anywhere;white-space:pre-wrap;${style}`
  element.textContent = text
  return element
}

function cardOf({ title, subtitle }: Pin) {
  const card = document.createElement('div')
  card.style.cssText =
    'box-sizing:border-box;width:max-content;max-width:220px;padding:8px 12px;text-align:left;' +
    'border-radius:10px;background:var(--surface);box-shadow:var(--shadow)'
  card.append(line(title, 'font-size:14px;font-weight:600;line-height:20px;color:var(--ink)'))
  if (subtitle) card.append(line(subtitle, 'font-size:13px;line-height:18px;color:var(--muted)'))
  return card
}

const pinPicture = (color: string) =>
  `data:image/svg+xml;base64,${btoa(
    '<svg xmlns="http://www.w3.org/2000/svg" width="50" height="70" viewBox="0 0 25 35">' +
      '<path d="M12.5 34.5C9 28 1 20.5 1 12.5a11.5 11.5 0 0 1 23 0c0 8-8 15.5-11.5 22z" ' +
      `fill="${color}" stroke="white"/><circle cx="12.5" cy="12.5" r="4.5" fill="white"/></svg>`,
  )}`

function start(TMap: MapService) {
  const at = ({ lat, lng }: { lat: number; lng: number }) => new TMap.LatLng(lat, lng)
  const map = new TMap.Map(document.getElementById('map')!, { center: at(START), zoom: 12 })
  let pinLayers: { setMap(map: null): void }[] = []
  let circle: InstanceType<MapService['MultiCircle']> | undefined
  let bubble: InstanceType<MapService['InfoWindow']> | undefined

  function closeBubble() {
    bubble?.destroy()
    bubble = undefined
  }

  function openBubble(pin: Pin) {
    closeBubble()
    bubble = new TMap.InfoWindow({
      map,
      position: at(pin),
      offset: { x: 0, y: -36 },
      enableCustom: true,
      content: cardOf(pin).outerHTML,
    })
  }

  function showPins(pins: Pin[]) {
    for (const layer of pinLayers) layer.setMap(null)
    closeBubble()
    const colors = [...new Set(pins.map(({ color }) => color))]
    pinLayers = colors.map((color) =>
      pinLayer(
        color,
        pins.filter((pin) => pin.color === color),
      ),
    )
  }

  function pinLayer(color: string, pins: Pin[]) {
    const styleId = `s${color.slice(1)}`
    const style = new TMap.MarkerStyle({
      width: 25,
      height: 35,
      anchor: { x: 12.5, y: 35 },
      src: pinPicture(color),
      direction: 'bottom',
    })
    const layer = new TMap.MultiMarker({
      id: `grp-${styleId}`,
      map,
      styles: { [styleId]: style },
      geometries: pins.map((pin) => ({
        id: pin.id,
        styleId,
        position: at(pin),
        content: pin.title,
        properties: pin,
      })),
    })
    // The tap ends here, or the map would hear of it as well and close the bubble again.
    layer.setStopPropagation(true)
    layer.on('click', ({ geometry: { properties: pin } }) => {
      openBubble(pin)
      const { color: _, ...payload } = pin
      post({ type: 'markerPress', payload })
    })
    return layer
  }

  function showCircle(wanted: { lat: number; lng: number; radius: number } | null) {
    circle?.setMap(null)
    circle = undefined
    if (!wanted) return
    const style = new TMap.CircleStyle({
      color: colorOf('--accuracy'),
      showBorder: true,
      borderColor: colorOf('--accuracy-edge'),
      borderWidth: 1,
    })
    const geometry = { styleId: 'accuracy', center: at(wanted), radius: wanted.radius }
    circle = new TMap.MultiCircle({
      id: 'acc-circle',
      map,
      styles: { accuracy: style },
      geometries: [{ id: 'acc-circle', ...geometry }],
    })
  }

  page.mapCommand = (text) => {
    const command: MapCommand = JSON.parse(text)
    if (command.type === 'markers') showPins(command.markers)
    if (command.type === 'circle') showCircle(command.circle)
    if (command.type === 'center') {
      map.setCenter(at(command))
      map.setZoom(command.zoom)
    }
  }
  // Commands come from the page around this one alone, which is the app in browsers.
  addEventListener('message', ({ source, data }) => {
    if (parent !== window && source === parent) page.mapCommand(data)
  })

  map.on('click', closeBubble)
  map.on('panend', () => {
    const center = map.getCenter()
    const payload = { lat: center.getLat(), lng: center.getLng(), zoom: map.getZoom() }
    post({ type: 'regionChange', payload })
  })
  post({ type: 'ready', payload: {} })
}

if (page.TMap) start(page.TMap)
else addEventListener('load', () => page.TMap && start(page.TMap))
