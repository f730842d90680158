import { useEffect, useState } from 'react'
import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import {
  getCurrentPosition,
  requestLocationPermission,
  reverseGeocode,
} from '@/device/location/location-api'
import type { MapPoint } from '@/device/places/place-requests'
import { OWN_MARKER } from './order-pins'

type OwnPlace = { isLocating: boolean; place?: MapPoint; address?: string }

/** Where the phone is, asked once. The place comes first, its address after it. */
export function useOwnPlace() {
  const [own, setOwn] = useState<OwnPlace>({ isLocating: true })
  useEffect(() => {
    let isOpen = true
    async function locate() {
      const isAllowed = await requestLocationPermission()
      const position = isAllowed && isOpen ? await getCurrentPosition() : null
      if (!isOpen) return
      if (!position) return setOwn({ isLocating: false })
      const place = { lat: position.latitude, lng: position.longitude }
      setOwn({ isLocating: true, place })
      const address = (await reverseGeocode(place.lat, place.lng)) ?? undefined
      if (isOpen) setOwn({ isLocating: false, place, address })
    }
    void locate()
    return () => {
      isOpen = false
    }
  }, [])
  return own
}

export function OwnPlaceCard({ isLocating, place, address }: OwnPlace) {
  return (
    <Card className="min-h-20 flex-row items-center gap-3">
      <View className="w-6 items-center">
        {isLocating ? (
          <Spinner />
        ) : place ? (
          <Icon name="location-crosshairs" color={OWN_MARKER.color} size={20} />
        ) : (
          <Icon name="triangle-exclamation" tone="warning" size={20} />
        )}
      </View>
      {isLocating ? (
        <Text className="text-muted">正在获取定位…</Text>
      ) : (
        <View className="flex-1">
          <Text className="font-semibold">{place ? OWN_MARKER.title : '未授权定位'}</Text>
          <Text className="text-muted">
            {place
              ? (address ?? `${place.lat.toFixed(6)}, ${place.lng.toFixed(6)}`)
              : '无法获取我的位置，可在系统设置中开启定位权限；工单位置展示不受影响'}
          </Text>
          {place && !address ? (
            <Text className="text-warning">地址解析暂不可用，已展示坐标</Text>
          ) : null}
        </View>
      )}
    </Card>
  )
}
