export class LatLng {
  constructor(
    readonly lat: number,
    readonly lng: number,
  ) {}
  getLat() {
    return this.lat
  }
  getLng() {
    return this.lng
  }
}

export type Pixel = { x: number; y: number }

/** Projects a place by Web Mercator, for which the whole world is a square with sides of 1. */
export function toSquare({ lat, lng }: LatLng): Pixel {
  const sin = Math.sin((lat * Math.PI) / 180)
  return { x: lng / 360 + 0.5, y: 0.5 - Math.log((1 + sin) / (1 - sin)) / (4 * Math.PI) }
}

export const fromSquare = ({ x, y }: Pixel) =>
  new LatLng((Math.atan(Math.sinh(Math.PI * (1 - 2 * y))) * 180) / Math.PI, (x - 0.5) * 360)
