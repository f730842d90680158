import { useEffect, useRef } from 'react'
import { Toast } from '@/core/toast/toast'
import { getCurrentPositionEx } from '../location/location-api'
import { getLocationQualityConfig } from '../location/location-quality'

/** Whether the hint was given: once in a run is enough. */
let isShown = false

/** Tells the family that its position is coarse. For screens whose city was found from it. */
export function useLocationAccuracyHint(enabled: boolean) {
  const hasTried = useRef(false)
  useEffect(() => {
    if (!enabled || isShown || hasTried.current) return
    hasTried.current = true
    let isWanted = true
    coarseAccuracy()
      .then((metres) => {
        if (metres === null || !isWanted || isShown) return
        isShown = true
        Toast.show({
          type: 'info',
          text1: '定位精度较低',
          text2: `当前定位精度约 ${Math.round(metres)} 米，城市与服务展示不受影响`,
        })
      })
      .catch(() => {})
    return () => {
      isWanted = false
    }
  }, [enabled])
}

/** How coarse the position is. Null for one that is good enough or cannot be had. */
async function coarseAccuracy(): Promise<number | null> {
  const { maxAcceptableAccuracyM } = await getLocationQualityConfig()
  const position = await getCurrentPositionEx({ maxAcceptableAccuracy: maxAcceptableAccuracyM })
  return position.status === 'ok' && position.lowAccuracy ? position.bestAccuracy : null
}
