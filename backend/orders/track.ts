import { localTime } from '../core/clock'
import { collection, type Db, type Row } from '../core/store'
import type { Point } from '../location/geography'

/** Where a caregiver was, on the way and during the service. */
interface TrackPoint extends Row, Point {
  order_id: number
  /** When she was there: without a line it comes later. */
  created_at: string
}

const trackPoints = collection<TrackPoint>('track_points', ['order_id'])

export const addTrackPoint = (db: Db, order_id: number, { lat, lng }: Point, at: number) =>
  db(trackPoints).insert({ order_id, lat, lng, created_at: localTime(at) })

/** From the first moment to the last, whichever came first. */
export const trackOf = (db: Db, order_id: number) =>
  db(trackPoints)
    .list({ order_id })
    .sort((a, b) => a.created_at.localeCompare(b.created_at))
