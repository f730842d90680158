import { useState } from 'react'
import { showAlert } from '@/core/dialogs/dialog-bus'
import type { useCurrentCity } from '@/device/city/current-city'
import type { ServiceCity } from '@/device/city/service-city'
import { fetchCurrentCity, getCurrentPositionEx } from '@/device/location/location-api'
import { useAuthGate } from '@/session/use-auth-gate'
import { useHomeLinks } from './use-home-links'

const NO_FIX = {
  denied: '定位权限未开启，请先在设置中开启定位权限',
  timeout: '定位超时，请稍后重试或手动选择城市',
  unavailable: '未能获取到您的位置，请重试或手动选择城市',
}

/** What the family can do about the city that the home is shown for. */
export function useCityChoice(current: ReturnType<typeof useCurrentCity>, service: ServiceCity) {
  const { ensureLogin } = useAuthGate('family')
  const { router, guardAction } = useHomeLinks()
  const [isChoosing, setChoosing] = useState(false)
  const [isRelocating, setRelocating] = useState(false)
  const [isMapLocating, setMapLocating] = useState(false)
  const close = () => setChoosing(false)

  /** Where there is a service address, it decides. */
  function choose(cityId: number | null, name: string) {
    close()
    if (cityId === null || service.reason !== 'ok') return void current.confirmCity(cityId, name)
    // A dialog goes with the screen that it stands on: it is read before the next one opens.
    void showAlert(
      '提示',
      `服务城市由服务地址决定，请到「服务地址」页添加或选择「${name}」的地址`,
    ).then(() => guardAction(() => router.push('/family/addresses')))
  }

  async function handleCityRetry() {
    setRelocating(true)
    await current.refresh({ keepDialog: true })
    setRelocating(false)
  }

  async function handleUseMapLocate() {
    if (!(await ensureLogin('继续', '登录后可使用定位服务、预约服务、下单'))) return
    setMapLocating(true)
    await locateOnMap().catch(() => {})
    setMapLocating(false)
  }

  async function locateOnMap() {
    const fix = await getCurrentPositionEx({ timeoutMs: 8000 })
    if (!fix.coords) return void showAlert('暂时无法定位', NO_FIX[fix.status])
    const answer = await fetchCurrentCity(fix.coords).catch(() => null)
    if (!answer) return void showAlert('定位服务暂时不可用', '获取城市信息失败，请稍后重试')
    if (answer.city_id) void current.applyDetected(answer)
    current.dismissDialog()
    close()
    router.push('/family/map', { lat: fix.coords.latitude, lng: fix.coords.longitude })
  }

  return {
    isChoosing,
    isRelocating,
    isMapLocating,
    open: () => setChoosing(true),
    close,
    choose,
    handleCityRetry,
    handleUseMapLocate,
    restoreAuto() {
      close()
      void current.resetToAuto()
    },
    viewMap() {
      close()
      current.dismissDialog()
      void guardAction(() => router.push('/family/map'))
    },
  }
}

export type CityChoice = ReturnType<typeof useCityChoice>
