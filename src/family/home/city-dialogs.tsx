import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { CityConfirmModal } from '@/device/city/city-confirm-modal'
import type { useCurrentCity } from '@/device/city/current-city'
import { fetchCurrentCity, getCurrentPositionEx } from '@/device/location/location-api'
import { useAuthGate } from '@/session/use-auth-gate'
import type { CityChoice } from './use-city-choice'

type Props = {
  current: ReturnType<typeof useCurrentCity>
  choice: CityChoice
  /** What a guest who wants the map is asked to log in for, and why. */
  loginFor?: [action: string, reason?: string]
}

const NO_FIX = {
  denied: '定位权限未开启，请先在设置中开启定位权限',
  timeout: '定位超时，请稍后重试或手动选择城市',
  unavailable: '未能获取到您的位置，请重试或手动选择城市',
}

/** Finds where the phone is; nothing without a position: the user has been told why. */
async function findPlace() {
  const fix = await getCurrentPositionEx({ timeoutMs: 8000 })
  if (!fix.coords) return void showAlert('暂时无法定位', NO_FIX[fix.status])
  return { coords: fix.coords, city: await fetchCurrentCity(fix.coords) }
}

/** The list of cities that the family asked for, and the one that comes when none was found. */
export function CityDialogs({
  current,
  choice,
  loginFor = ['继续', '登录后可使用定位服务、预约服务、下单'],
}: Props) {
  const { city, dialogMode, detectedName, realCityUnauthorized } = current
  const router = useSafeRouter()
  const { ensureLogin } = useAuthGate('family')
  const retry = useAction(() => current.refresh({ keepDialog: true }), { reload: false })
  const locate = useAction(findPlace, {
    reload: false,
    failed: { title: '定位服务暂时不可用', text: '获取城市信息失败，请稍后重试' },
    onDone(place) {
      if (!place) return
      if (place.city.city_id) void current.applyDetected(place.city)
      current.dismissDialog()
      choice.close()
      router.push('/family/map', { lat: place.coords.latitude, lng: place.coords.longitude })
    },
  })

  async function handleUseMapLocate() {
    if (await ensureLogin(...loginFor)) void locate.run()
  }

  return (
    <>
      <CityConfirmModal
        visible={choice.isChoosing}
        mode="select"
        currentCityId={city?.city_id}
        deniedCityName={realCityUnauthorized ? detectedName || city?.city_name : null}
        showRestoreAuto={city?.manual}
        onRestoreAuto={choice.restoreAuto}
        onConfirm={choice.choose}
        onClose={choice.close}
        onPressUseMapLocate={handleUseMapLocate}
        useMapLocating={locate.isBusy}
        onViewMap={choice.viewMap}
      />
      <CityConfirmModal
        visible={dialogMode !== null}
        mode={dialogMode ?? 'unavailable'}
        detectedName={detectedName}
        unavailableReason={current.failReason ?? 'location'}
        onConfirm={current.confirmCity}
        onClose={current.dismissDialog}
        onRetry={() => void retry.run()}
        reLocating={retry.isBusy}
        onContinueWaiting={current.continueWaiting}
        onPressUseMapLocate={handleUseMapLocate}
        useMapLocating={locate.isBusy}
        onViewMap={choice.viewMap}
      />
    </>
  )
}
