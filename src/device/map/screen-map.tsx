import { lazyPart } from '@/core/ui/lazy-part'
import { MapBox } from './map-box'

export const MAP_HEIGHT = 330

/** Where a map begins that knows no place. */
export const FIRST_CENTRE = { lat: 29.56301, lng: 106.55156 }

/** The map of a whole screen, loaded once the screen stands. */
export const ScreenMap = lazyPart(
  async () => (await import('./map-view')).MapView,
  <MapBox height={MAP_HEIGHT}>{null}</MapBox>,
)
