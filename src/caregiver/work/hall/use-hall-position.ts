import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { AppState } from 'react-native'
import { useTicker } from '@/core/use-ticker'
import { reportCaregiverLocation } from '@/device/location/location-api'
import { isPermitted } from '@/device/location/sampler'
import { useOwnPosition } from '../order-card/own-position'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'

const HALF_AN_HOUR = 1_800_000

/**
 * Where the caregiver is. The hall also tells the platform, which dispatches orders by that. Who may
 * take none yet is not asked for her position before she wants a distance.
 */
export function useHallPosition(canAccept: boolean) {
  const own = useOwnPosition()
  const isFocused = useIsFocused()
  const { isCaregiver } = useCaregiverLogin()

  async function locate() {
    const fix = await own.locate()
    if (fix && isCaregiver) void reportCaregiverLocation(fix)
  }

  async function locateUnasked() {
    if (!own.isDenied || (await isPermitted())) await locate()
  }

  const onFocus = useEffectEvent(() => void locateUnasked())
  useEffect(() => {
    if (isFocused && canAccept) onFocus()
  }, [isFocused, canAccept])
  useTicker(isFocused && canAccept && HALF_AN_HOUR, () => {
    if (AppState.currentState === 'active') void locateUnasked()
  })

  return { ...own, locate }
}
