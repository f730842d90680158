import { useEffect, useEffectEvent, useRef } from 'react'
import { inChina } from '@/core/format/china-time'
import { isInTrip } from '@/core/status/order-status'
import { useNewest } from '@/core/use-newest'
import { useTicker } from '@/core/use-ticker'
import { getLocationQualityConfig } from '@/device/location/location-quality'
import { getLocationPoint, isPermitted } from '@/device/location/sampler'
import { withTrackTime } from './geofence'
import { uploadTrackPoint } from './track-queue'
import { type LocationWatch, pointOf } from './use-location-watch'
import type { Trip } from './use-trip'

const PERIOD_MS = 30_000

/** Tells the backend where the caregiver is, while the trip lasts and its screen is open. */
export function useTrack({ order, caregiverId, reloadOrder }: Trip, watch: LocationWatch) {
  const hasWarned = useRef(false)

  async function pushPoint(isWanted: () => boolean) {
    if (watch.isDenied && !(await isPermitted())) return
    const { maxAcceptableAccuracyM } = await getLocationQualityConfig()
    const fix = await getLocationPoint({ maxAcceptableAccuracy: maxAcceptableAccuracyM })
    if (!isWanted()) return
    if (fix.status === 'denied') watch.setDenied(true)
    if (!fix.coords) return
    // The permission has come after all, from the system's settings.
    if (watch.isDenied) watch.retry()
    if (!fix.lowAccuracy) {
      const point = { ...pointOf(fix.coords), at: Date.now() }
      await uploadTrackPoint(point, {
        orderId: order.id,
        caregiverId,
        isWanted,
        // A refused point reloads the order: so a caregiver on the road learns that it is cancelled
        // or another's.
        onRefused: reloadOrder,
      })
      watch.setMessage((shown) => withTrackTime(shown, inChina().format('HH:mm:ss')))
    } else if (!hasWarned.current) {
      hasWarned.current = true
      const metres = Math.round(fix.bestAccuracy ?? 0)
      watch.setMessage(`定位精度约 ${metres} 米，轨迹点暂不上传，可到开阔处改善`)
    }
  }

  const stages = useNewest()
  const push = (isWanted: () => boolean) =>
    pushPoint(isWanted).catch(() => watch.setMessage('定位获取失败，重试中…'))

  const trackedStatus = isInTrip(order) && order.status
  const onStage = useEffectEvent((isTracked: boolean) => {
    const isCurrent = stages.begin()
    if (isTracked) void push(isCurrent)
  })
  useEffect(() => onStage(Boolean(trackedStatus)), [trackedStatus])
  useTicker(trackedStatus ? PERIOD_MS : false, () => void push(stages.watch()), trackedStatus)
}
