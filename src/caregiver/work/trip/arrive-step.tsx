import { useEffect, useRef, useState } from 'react'
import { ApiError, refusalText } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { Button } from '@/core/ui/button'
import { useSending } from '@/core/use-sending'
import { getLocationQualityConfig } from '@/device/location/location-quality'
import { getLocationPoint } from '@/device/location/sampler'
import { isInside } from './geofence'
import { SheetLead, SheetTerms, StepSheet } from './step-sheet'
import { arriveAt } from './trip-requests'
import { FIX_TIMEOUT_MS, type LocationWatch, pointOf } from './use-location-watch'
import type { Trip } from './use-trip'

/** Checks in at the address: with a fix from inside the geofence, or on the caregiver's word. */
export function ArriveStep({ trip, watch }: { trip: Trip; watch: LocationWatch }) {
  const { order, reloadOrder } = trip
  const { isSending, send } = useSending()
  const [isAsking, setAsking] = useState(false)
  // A dialog's "again" comes later than the render that opened it.
  const distance = useRef(watch.distance)
  useEffect(() => {
    distance.current = watch.distance
  })

  /** After a failure: only the answer may have been lost, or the order is off meanwhile. */
  const hasArrived = async () => (await reloadOrder())?.status === 'pending_service'

  async function doArrive() {
    const metres = distance.current
    if (!isInside(metres)) {
      const far = `当前距服务地址 ${metres}米，需进入1公里内方可打卡`
      return Alert.alert('未到达服务范围', metres === undefined ? '正在获取定位，请稍后再试' : far)
    }
    const { maxAcceptableAccuracyM } = await getLocationQualityConfig()
    const { coords, lowAccuracy, bestAccuracy } = await getLocationPoint({
      timeoutMs: FIX_TIMEOUT_MS,
      maxAcceptableAccuracy: maxAcceptableAccuracyM,
    })
    if (!coords) return Alert.alert('打卡失败', '定位失败，请重试')
    if (lowAccuracy) {
      return Alert.alert(
        '定位精度不足',
        `当前定位精度约 ${Math.round(bestAccuracy ?? 0)} 米，可能不准确，请到开阔处重试或手动确认到达`,
        [
          { text: '到开阔处重试', onPress: () => send(doArrive) },
          { text: '手动确认到达', onPress: () => setAsking(true) },
          { text: '取消', style: 'cancel' },
        ],
      )
    }
    try {
      await arriveAt(order.id, pointOf(coords))
    } catch (error) {
      if (error instanceof ApiError && error.status === 400) {
        const reason = error.data ? error.message : '未到服务地址附近（需1公里以内）'
        return Alert.alert('打卡被拒绝', reason)
      }
      if (!(await hasArrived())) return Alert.alert('打卡失败', '定位失败，请重试')
    }
    Alert.alert('打卡成功', '已进入待服务状态，请向老人及家属出示录音告知书')
    await reloadOrder()
  }

  async function doManualArrive() {
    try {
      await arriveAt(order.id, 'manual')
    } catch (error) {
      if (!(await hasArrived())) return Alert.alert('打卡失败', refusalText(error))
    }
    setAsking(false)
    Alert.alert(
      '打卡成功',
      '已通过人工确认完成到达打卡（无 GPS 坐标），请向老人及家属出示录音告知书',
    )
    await reloadOrder()
  }

  return (
    <>
      {watch.isManual ? (
        <Button
          large
          kind="warning"
          label="手动确认到达"
          testID="manual-arrive-btn"
          onPress={() => setAsking(true)}
        />
      ) : (
        <Button
          large
          label={`到达打卡（${watch.distance === undefined ? '定位中…' : `${watch.distance}米`}）`}
          disabled={!isInside(watch.distance)}
          busy={isSending}
          onPress={() => send(doArrive)}
        />
      )}
      {isAsking && (
        <StepSheet
          title="手动确认到达"
          onClose={() => setAsking(false)}
          cancel={{ label: '取消' }}
          confirm={{
            kind: 'warning',
            label: isSending ? '提交中…' : '确认已到达',
            testID: 'manual-arrive-confirm',
            busy: isSending,
            onPress: () => send(doManualArrive),
          }}
        >
          <SheetLead
            icon="location-dot"
            tone="warning"
            text="当前无法获取你的 GPS 定位（权限未开启或信号弱）。如果你确认已到达服务地址，可手动完成到达打卡："
          />
          <SheetTerms
            lines={[
              '· 本次打卡将标记为「人工确认」，无 GPS 坐标；',
              '· 平台质控会对人工打卡订单进行到场抽查；',
              '· 如实际未到达，请勿确认，以免承担违约责任。',
            ]}
          />
        </StepSheet>
      )}
    </>
  )
}
