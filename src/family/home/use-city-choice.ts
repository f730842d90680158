import { useState } from 'react'
import { showAlert } from '@/core/dialogs/dialog-bus'
import type { useCurrentCity } from '@/device/city/current-city'
import type { ServiceCity } from '@/device/city/service-city'
import { useHomeLinks } from './use-home-links'

/** Gives what the family can do about the city that the home is shown for. */
export function useCityChoice(current: ReturnType<typeof useCurrentCity>, service?: ServiceCity) {
  const { router, guardAction } = useHomeLinks()
  const [isChoosing, setChoosing] = useState(false)
  const close = () => setChoosing(false)

  /** Takes the chosen city. Where there is a service address, that decides. */
  function choose(cityId: number | null, name: string) {
    close()
    if (cityId === null || service?.reason !== 'ok') return void current.confirmCity(cityId, name)
    // A dialog goes with the screen that it stands on: it is read before the next one opens.
    void showAlert(
      '提示',
      `服务城市由服务地址决定，请到「服务地址」页添加或选择「${name}」的地址`,
    ).then(() => guardAction(() => router.push('/family/addresses')))
  }

  return {
    isChoosing,
    open: () => setChoosing(true),
    close,
    choose,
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
