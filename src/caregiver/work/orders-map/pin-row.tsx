import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { calculateDistance, formatDistance } from '@/device/location/location-api'
import type { MapPoint } from '@/device/places/place-requests'
import { type OrderPin, pinStatus } from './order-pins'

type Props = { pin: OrderPin; from?: MapPoint; onPress: () => void }

export function PinRow({ pin, from, onPress }: Props) {
  const status = pinStatus(pin)
  const distance =
    from && `距我 ${formatDistance(calculateDistance(from.lat, from.lng, pin.lat, pin.lng))}`
  const service = `服务：${pin.serviceName}`
  const address = pin.address || '暂无地址'
  const label = [pin.elderName, status.text, distance, service, address].filter(Boolean).join('，')
  return (
    <Card label={label} onPress={onPress} className="gap-1">
      <View className="flex-row items-center gap-2">
        <Text className="flex-1 text-lead font-bold">{pin.elderName}</Text>
        {distance ? <Text className="font-semibold text-brand">{distance}</Text> : null}
        <StatusPill status={status} />
      </View>
      <Text>{service}</Text>
      <Text className="text-muted">{address}</Text>
    </Card>
  )
}
