import { useEffect, useEffectEvent, useState } from 'react'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useNewest } from '@/core/use-newest'
import { useCurrentCity } from '@/device/city/current-city'
import {
  fetchCurrentCity,
  getCurrentPositionEx,
  reverseGeocode,
} from '@/device/location/location-api'
import type { Position } from '@/device/location/position'
import type { MapRegion } from '@/device/map/use-map-page'

export type MyPosition = Position & {
  cityName?: string
  /** The address of the point; null when it cannot be had, undefined while it is looked up. */
  address?: string | null
}

const FIX = { timeoutMs: 8000 }

const FAILURES = {
  denied: ['定位权限未开启', '请在系统设置中开启定位权限后重试'],
  timeout: ['定位超时', 'GPS 冷启动可能需要更长时间，请稍后重试'],
  unavailable: ['定位失败', '未能获取到您的位置，请稍后重试'],
} as const

/**
 * Where the family is: at the given point, or else where the phone says. City and address belong to
 * their point: a new one begins without them, so that no address is saved with another's place.
 */
export function useMyPosition(
  { lat, lng }: { lat?: number; lng?: number },
  onFound: (centre: MapRegion) => void,
) {
  const { applyDetected } = useCurrentCity()
  const [position, setPosition] = useState<MyPosition | 'searching' | 'unknown'>('searching')
  const newest = useNewest()

  function apply(point: Position, zoom: number) {
    const isNewest = newest.begin()
    const add = (more: Partial<MyPosition>) =>
      setPosition((old) => (typeof old === 'string' ? old : { ...old, ...more }))
    setPosition(point)
    onFound({ lat: point.latitude, lng: point.longitude, zoom })
    fetchCurrentCity(point).then(
      (city) => {
        if (!city.city_id || !isNewest()) return
        add({ cityName: city.city_name })
        void applyDetected(city)
      },
      () => {},
    )
    void reverseGeocode(point.latitude, point.longitude).then((address) => {
      if (isNewest()) add({ address })
    })
  }

  const start = useEffectEvent(async (latitude?: number, longitude?: number) => {
    if (latitude !== undefined && longitude !== undefined) return apply({ latitude, longitude }, 14)
    const isNewest = newest.begin()
    const { coords } = await getCurrentPositionEx(FIX)
    if (!isNewest()) return
    if (coords) apply(coords, 12)
    else setPosition('unknown')
  })
  useEffect(() => void start(lat, lng), [lat, lng])

  const locate = useAction(() => getCurrentPositionEx(FIX), {
    reload: false,
    onDone(fix) {
      if (fix.status === 'ok') return apply(fix.coords, 15)
      const [title, text] = FAILURES[fix.status]
      void showAlert(title, text)
    },
  })

  return { position, isLocating: locate.isBusy, locate: () => void locate.run() }
}
