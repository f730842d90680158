import { safeArray } from '@/core/format/safe'
import { inTurn } from '@/core/storage/in-turn'
import { storedJson } from '@/core/storage/stored-json'
import type { MapPoint } from '@/device/places/place-requests'
import { isRefusal } from '../work-requests'
import { sendTrackPoint } from './trip-requests'

interface Tracked {
  orderId: number
  caregiverId: string
  /** Asked before each request: the login may have changed since the one before. */
  isWanted: () => boolean
  onRefused: () => void
}

/** Sends the point after all that still wait, oldest first. What cannot be sent waits on the device. */
export function uploadTrackPoint(point: MapPoint, tracked: Tracked) {
  const { orderId, caregiverId, isWanted, onRefused } = tracked
  const key = `track_queue_${orderId}`
  const ownerKey = `track_owner_${orderId}`
  return inTurn(key, async () => {
    // An order that was given back may come to another caregiver on the same phone.
    const owner = (await storedJson.get(ownerKey)) ?? caregiverId
    const waiting = owner === caregiverId ? safeArray<MapPoint>(await storedJson.get(key)) : []
    const queue = [...waiting, point]
    await storedJson.set(key, queue)
    await storedJson.set(ownerKey, caregiverId)
    while (queue.length > 0) {
      if (!isWanted()) return
      try {
        await sendTrackPoint(orderId, queue[0]!)
      } catch (error) {
        // A point that will never be taken must not block those behind it.
        if (!isRefusal(error)) return
        onRefused()
      }
      queue.shift()
      await storedJson.set(key, queue)
    }
    await storedJson.remove(ownerKey)
  })
}
