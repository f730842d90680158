import { useEffectEvent, useLayoutEffect, useRef } from 'react'
import { MapBox } from './map-box'
import { mapPage } from './map-page'
import { type MapViewProps, useMapPage } from './use-map-page'

export function MapView(props: MapViewProps) {
  return <MapFrame key={props.mapKey} {...props} />
}

function MapFrame(props: MapViewProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const receive = useMapPage(props, (command) =>
    // The page has no origin that could be named.
    frame.current?.contentWindow?.postMessage(command, '*'),
  )
  const hear = useEffectEvent(({ source, data }: MessageEvent) => {
    if (source && source === frame.current?.contentWindow) receive(data)
  })
  // The listener is there before the page can have loaded, or its first word would be missed.
  useLayoutEffect(() => {
    const listener = (event: MessageEvent) => hear(event)
    window.addEventListener('message', listener)
    return () => window.removeEventListener('message', listener)
  }, [])
  return (
    <MapBox height={props.height}>
      <iframe
        ref={frame}
        title="地图"
        srcDoc={mapPage(props.mapKey)}
        // The sandbox leaves the map without an origin, so that what it loads cannot reach the
        // app's storage.
        sandbox="allow-scripts"
        style={{ width: '100%', height: '100%', border: 0 }}
      />
    </MapBox>
  )
}
