import { useEffect, useEffectEvent, useRef } from 'react'
import { palette } from '@/core/ui/theme'

export type MapMarker = {
  id: string
  lat: number
  lng: number
  title: string
  subtitle?: string
  /** The pin's colour: "#" and six hexadecimal digits; anything else becomes blue. */
  color?: string
}
export type MapRegion = { lat: number; lng: number; zoom?: number }
type MarkerPress = { id: string; lat: number; lng: number; title: string; subtitle: string }

/** What the app tells the map page, as JSON. */
export type MapCommand =
  | { type: 'markers'; markers: Required<MapMarker>[] }
  | ({ type: 'center' } & Required<MapRegion>)
  | { type: 'circle'; circle: { lat: number; lng: number; radius: number } | null }

/** What the map page tells the app. */
export type MapPageMessage =
  | { type: 'ready'; payload: object }
  | { type: 'markerPress'; payload: MarkerPress }
  | { type: 'regionChange'; payload: Required<MapRegion> }

export type MapViewProps = {
  /** The key of the map service, as `getMapKey` gives it. */
  mapKey: string
  markers?: MapMarker[]
  onMarkerPress?: (press: MarkerPress) => void
  /** The centre to show; the map moves to it whenever its values change. */
  initialRegion?: MapRegion | null
  /** Called with the new centre after the user has moved the map. */
  onRegionChange?: (region: Required<MapRegion>) => void
  height?: number
  accuracyCircle?: { lat: number; lng: number; radius: number } | null
}

/**
 * Talks to the map page: `run` hands it a command, `receive` takes what it says. Commands wait
 * until the page is ready.
 */
export function useMapPage(props: MapViewProps, run: (command: string) => void) {
  const isReady = useRef(false)
  const waiting = useRef<string[]>([])
  const send = useEffectEvent((command: string | null) => {
    if (!command) return
    if (isReady.current) run(command)
    else waiting.current.push(command)
  })

  const markers = markersCommand(props.markers ?? [])
  const center = centerCommand(props.initialRegion)
  const circle = circleCommand(props.accuracyCircle)
  useEffect(() => send(markers), [markers])
  useEffect(() => send(center), [center])
  useEffect(() => send(circle), [circle])

  return function receive(message: unknown) {
    const { type, payload } = parse(message)
    if (type === 'ready') {
      isReady.current = true
      for (const command of waiting.current.splice(0)) run(command)
    } else if (type === 'markerPress') {
      const { id, lat, lng, title, subtitle } = payload
      props.onMarkerPress?.({
        id: String(id),
        lat: Number(lat),
        lng: Number(lng),
        title: String(title ?? ''),
        subtitle: String(subtitle ?? ''),
      })
    } else if (type === 'regionChange') {
      const { lat, lng, zoom } = payload
      props.onRegionChange?.({ lat: Number(lat), lng: Number(lng), zoom: Number(zoom) })
    }
  }
}

const json = (command: MapCommand) => JSON.stringify(command)

const markersCommand = (markers: MapMarker[]) =>
  json({
    type: 'markers',
    markers: markers.map(({ id, lat, lng, title, subtitle = '', color = '' }) => ({
      id,
      lat,
      lng,
      title,
      subtitle,
      color: /^#[0-9a-f]{6}$/i.test(color) ? color : palette.mapDefaultPin,
    })),
  })

function centerCommand(region: MapViewProps['initialRegion']): string | null {
  if (!region || !Number.isFinite(region.lat) || !Number.isFinite(region.lng)) return null
  return json({
    type: 'center',
    lat: region.lat,
    lng: region.lng,
    zoom: region.zoom ?? 12,
  })
}

function circleCommand(wanted: MapViewProps['accuracyCircle']): string {
  const { lat, lng, radius } = wanted ?? { lat: 0, lng: 0, radius: 0 }
  const isCircle = [lat, lng, radius].every(Number.isFinite) && radius > 0
  return json({ type: 'circle', circle: isCircle ? { lat, lng, radius } : null })
}

type Message = { type?: unknown; payload: Record<string, unknown> }

function parse(message: unknown): Message {
  try {
    const { type, payload } = JSON.parse(String(message))
    return { type, payload: payload ?? {} }
  } catch {
    return { payload: {} }
  }
}
