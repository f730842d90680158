import { CityConfirmModal } from '@/device/city/city-confirm-modal'
import type { useCurrentCity } from '@/device/city/current-city'
import type { CityChoice } from './use-city-choice'

type Props = { current: ReturnType<typeof useCurrentCity>; choice: CityChoice }

/** The list of cities that the family asked for, and the one that comes when none was found. */
export function CityDialogs({ current, choice }: Props) {
  const { city, dialogMode, detectedName, realCityUnauthorized } = current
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
        onPressUseMapLocate={choice.handleUseMapLocate}
        useMapLocating={choice.isMapLocating}
        onViewMap={choice.viewMap}
      />
      <CityConfirmModal
        visible={dialogMode !== null}
        mode={dialogMode ?? 'unavailable'}
        detectedName={detectedName}
        unavailableReason={current.failReason ?? 'location'}
        onConfirm={current.confirmCity}
        onClose={current.dismissDialog}
        onRetry={choice.handleCityRetry}
        reLocating={choice.isRelocating}
        onContinueWaiting={current.continueWaiting}
        onPressUseMapLocate={choice.handleUseMapLocate}
        useMapLocating={choice.isMapLocating}
        onViewMap={choice.viewMap}
      />
    </>
  )
}
