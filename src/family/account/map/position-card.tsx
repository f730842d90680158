import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { formatAccuracy, LOW_ACCURACY } from '@/device/location/accuracy-text'
import type { useMyPosition } from './use-my-position'

export function PositionCard({ position, isLocating, locate }: ReturnType<typeof useMyPosition>) {
  const router = useSafeRouter()
  if (position === 'searching') {
    return (
      <Card className="min-h-36 flex-row items-center justify-center gap-3">
        <Spinner />
        <Text className="text-muted">正在获取定位…</Text>
      </Card>
    )
  }
  if (position === 'unknown') {
    return (
      <Card className="min-h-36 justify-center gap-1">
        <View className="flex-row items-center gap-2">
          <Icon name="triangle-exclamation" tone="warning" />
          <Text className="font-bold">未授权定位</Text>
        </View>
        <Text className="text-muted">
          无法获取我的位置，可在系统设置中开启定位权限后点击右上角「定位到我的位置」重试；老人位置展示不受影响
        </Text>
      </Card>
    )
  }
  const { latitude: lat, longitude: lng, accuracy, cityName, address } = position
  const isRough = Math.round(accuracy ?? 0) > LOW_ACCURACY
  const toAddress = () =>
    router.push('/family/addresses', { prefill: '1', lat, lng, detail: address ?? '' })
  return (
    <Card className="min-h-36 gap-1">
      <View className="flex-row items-center gap-2">
        <Icon name="location-crosshairs" color={palette.pinOwn} />
        <Text className="font-bold">我的位置</Text>
        {cityName ? <Tag text={cityName} tone="brand" /> : null}
      </View>
      <Text>{address || `${lat.toFixed(6)}, ${lng.toFixed(6)}`}</Text>
      {address === null ? <Text className="text-warning">地址解析暂不可用，已展示坐标</Text> : null}
      {accuracy === undefined ? null : (
        <Text className={isRough ? 'text-warning' : 'text-brand'}>{formatAccuracy(position)}</Text>
      )}
      <View className="flex-row gap-2">
        <Button small kind="soft" label="应用当前位置" disabled={isLocating} onPress={toAddress} />
        {isRough ? (
          <Button small kind="warning" label="重新定位" disabled={isLocating} onPress={locate} />
        ) : null}
      </View>
    </Card>
  )
}
