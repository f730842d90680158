import { colors, palette, shadows } from '@/core/ui/theme'

/**
 * The script of the map page. It drives the map service's web SDK (`TMap`) or, without a key, the
 * plain map that answers to the same names. The app calls `mapCommand` with JSON texts.
 */
export const MAP_PAGE_SCRIPT = `
(() => {
  const START = { lat: 29.56301, lng: 106.55156 }
  const BLUE = '${palette.mapDefaultPin}'
  let map, bubble, circle
  let pinLayers = []

  function post(type, payload) {
    const text = JSON.stringify({ type, payload })
    if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(text)
    else if (parent !== window) parent.postMessage(text, '*')
  }

  const at = ({ lat, lng }) => new TMap.LatLng(lat, lng)

  function closeBubble() {
    if (bubble) bubble.destroy()
    bubble = null
  }

  const SIGNS = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
  const escaped = (text) => text.replace(/[&<>"]/g, (sign) => SIGNS[sign])
  const line = (style, text) =>
    '<div style="overflow-wrap:anywhere;white-space:pre-wrap;' + style + '">' + escaped(text) + '</div>'

  function openBubble(pin) {
    closeBubble()
    bubble = new TMap.InfoWindow({
      map,
      position: at(pin),
      offset: { x: 0, y: -36 },
      enableCustom: true,
      content:
        '<div style="box-sizing:border-box;width:max-content;max-width:220px;padding:8px 12px;' +
        'border-radius:10px;background:${palette.white};box-shadow:${shadows.floating};text-align:left">' +
        line('font-size:14px;font-weight:600;line-height:20px;color:${colors.ink}', pin.title) +
        (pin.subtitle ? line('font-size:13px;line-height:18px;color:${colors.muted}', pin.subtitle) : '') +
        '</div>',
    })
  }

  const pinPicture = (color) =>
    'data:image/svg+xml;base64,' +
    btoa(
      '<svg xmlns="http://www.w3.org/2000/svg" width="50" height="70" viewBox="0 0 25 35">' +
        '<path d="M12.5 34.5C9 28 1 20.5 1 12.5a11.5 11.5 0 0 1 23 0c0 8-8 15.5-11.5 22z" fill="' +
        color + '" stroke="${palette.white}"/><circle cx="12.5" cy="12.5" r="4.5" fill="${palette.white}"/></svg>',
    )

  function showPins(markers) {
    for (const layer of pinLayers) layer.setMap(null)
    closeBubble()
    const groups = {}
    for (const { id, lat, lng, title = '', subtitle = '', color } of markers) {
      const shown = /^#[0-9a-f]{6}$/i.test(color) ? color : BLUE
      groups[shown] = groups[shown] || []
      groups[shown].push({ id, title, subtitle, lat, lng })
    }
    pinLayers = Object.keys(groups).map((color) => pinLayer(color, groups[color]))
  }

  function pinLayer(color, pins) {
    const styleId = 's' + color.slice(1)
    const layer = new TMap.MultiMarker({
      id: 'grp-' + styleId,
      map,
      styles: {
        [styleId]: new TMap.MarkerStyle({
          width: 25,
          height: 35,
          anchor: { x: 12.5, y: 35 },
          src: pinPicture(color),
          direction: 'bottom',
        }),
      },
      geometries: pins.map((pin) => ({
        id: pin.id,
        styleId,
        position: at(pin),
        content: pin.title,
        properties: pin,
      })),
    })
    // Otherwise the map hears of the tap as well and closes the bubble again.
    layer.setStopPropagation(true)
    layer.on('click', ({ geometry }) => {
      openBubble(geometry.properties)
      post('markerPress', geometry.properties)
    })
    return layer
  }

  function showCircle(wanted) {
    if (circle) circle.setMap(null)
    circle = null
    if (!wanted || !(wanted.radius > 0 && wanted.radius < Infinity)) return
    circle = new TMap.MultiCircle({
      id: 'acc-circle',
      map,
      styles: {
        accuracy: new TMap.CircleStyle({
          color: '${palette.mapAccuracy}',
          showBorder: true,
          borderColor: '${palette.mapAccuracyEdge}',
          borderWidth: 1,
        }),
      },
      geometries: [
        { id: 'acc-circle', styleId: 'accuracy', center: at(wanted), radius: wanted.radius },
      ],
    })
  }

  window.mapCommand = (text) => {
    let command
    try {
      command = JSON.parse(text)
    } catch {
      return
    }
    if (!map || !command) return
    if (command.type === 'markers') showPins(command.markers || [])
    if (command.type === 'circle') showCircle(command.circle)
    if (command.type === 'center') {
      map.setCenter(at(command))
      if (typeof command.zoom === 'number') map.setZoom(command.zoom)
    }
  }
  // In browsers the app is the page around this one, and nobody else may command.
  addEventListener('message', ({ source, data }) => {
    if (parent !== window && source === parent) window.mapCommand(data)
  })

  function start() {
    if (!window.TMap) return
    map = new TMap.Map(document.getElementById('map'), { center: at(START), zoom: 12 })
    map.on('click', closeBubble)
    map.on('panend', () => {
      const center = map.getCenter()
      post('regionChange', { lat: center.getLat(), lng: center.getLng(), zoom: map.getZoom() })
    })
    post('ready', {})
  }
  if (window.TMap) start()
  else addEventListener('load', start)
})()
`
