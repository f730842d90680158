import { safeArray } from '@/core/format/safe'
import { inTurn } from '@/core/storage/in-turn'
import { storedJson } from '@/core/storage/stored-json'
import { isRefusal } from '../work-requests'
import { sendTrackPoint, type TrackPoint } from './trip-requests'

interface Tracked {
  orderId: number
  caregiverId: string
  /** Asked before each request: the login may have changed since the one before. */
  isWanted: () => boolean
  onRefused: () => void
}

/** Sends the point after all that still wait, oldest first. What cannot be sent waits on the device. */
export const uploadTrackPoint = (point: TrackPoint, tracked: Tracked) => send([point], tracked)

/** Sends what still waits: a service whose track comes after its end has a gap. */
export const sendWaitingPoints = (tracked: Tracked) => send([], tracked)

function send(points: TrackPoint[], tracked: Tracked) {
  const { orderId, caregiverId, isWanted, onRefused } = tracked
  const key = `track_queue_${orderId}`
  const ownerKey = `track_owner_${orderId}`
  return inTurn(key, async () => {
    // An order that was given back may come to another caregiver on the same phone.
    const owner = (await storedJson.get(ownerKey)) ?? caregiverId
    const waiting = owner === caregiverId ? safeArray<TrackPoint>(await storedJson.get(key)) : []
    const queue = [...waiting, ...points]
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
