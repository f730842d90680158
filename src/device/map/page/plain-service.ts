import { CircleStyle, InfoWindow, MarkerStyle, MultiCircle, MultiMarker } from './layers'
import { PlainMap } from './plain-map'
import { LatLng } from './projection'

/**
 * A plain map for places without the map service: pins, bubble and circle over a grid that shows
 * the scale. It answers to those names of the service's web SDK that the map page uses.
 */
const plainService = {
  Map: PlainMap,
  LatLng,
  MultiMarker,
  MarkerStyle,
  MultiCircle,
  CircleStyle,
  InfoWindow,
}

export type MapService = typeof plainService

Object.assign(window, { TMap: plainService })
