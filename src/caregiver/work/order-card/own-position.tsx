import { useRef, useState } from 'react'
import { Toast } from '@/core/toast/toast'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import {
  getCurrentPositionEx,
  haversineKm,
  requestLocationPermission,
} from '@/device/location/location-api'
import { getLocationQualityConfig } from '@/device/location/location-quality'
import { openLocationSettings } from '@/device/location/location-settings'
import type { Position } from '@/device/location/position'
import type { CaregiverOrder } from '../caregiver-order'
import { placeOf } from '../order-facts'

/** Where the caregiver is, for the distances on the cards. A coarse fix counts as none. */
export function useOwnPosition() {
  const [position, setPosition] = useState<Position>()
  const [isDenied, setDenied] = useState(false)
  const hasWarned = useRef(false)

  /** Gives what was measured, however coarse. */
  async function locate() {
    if (!(await requestLocationPermission())) return void setDenied(true)
    const { maxAcceptableAccuracyM } = await getLocationQualityConfig()
    const fix = await getCurrentPositionEx({ maxAcceptableAccuracy: maxAcceptableAccuracyM })
    setDenied(fix.status === 'denied')
    if (fix.status !== 'ok') return
    const metres = fix.lowAccuracy ? fix.bestAccuracy : null
    setPosition(metres === null ? fix.coords : undefined)
    if (metres !== null && !hasWarned.current) {
      const text2 = `当前定位精度约 ${Math.round(metres)} 米，距离可能不准，请到开阔处重试`
      Toast.show({ type: 'info', text1: '定位精度不足', text2 })
    }
    hasWarned.current = metres !== null
    return fix.coords
  }

  return { position, isDenied, locate }
}

export function kmTo(order: CaregiverOrder, from?: Position) {
  const place = placeOf(order)
  return haversineKm(from?.latitude, from?.longitude, place?.lat, place?.lng)
}

type Props = {
  order: CaregiverOrder
  own: { position?: Position; isDenied: boolean; locate: () => unknown }
}

export function Distance({ order, own }: Props) {
  const km = kmTo(order, own.position)
  async function locate() {
    await openLocationSettings()
    await own.locate()
  }
  if (km !== null) return <DistanceText text={`距您 ${km.toFixed(1)}km`} />
  return (
    // A finger's height, without making the line taller.
    <Press onPress={locate} className="-my-[11px] justify-center pl-2">
      <Text className="text-brand underline">{own.isDenied ? '开启定位' : '距离未知'}</Text>
    </Press>
  )
}

export const DistanceText = ({ text }: { text: string }) => (
  <Text className="font-semibold text-brand">{text}</Text>
)
