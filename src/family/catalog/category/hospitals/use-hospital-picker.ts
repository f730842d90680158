import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { apiErrorText } from '@/core/api/api'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useNewest } from '@/core/use-newest'
import { getCurrentLocation } from '@/device/location/location-api'
import type { ServicePlace } from '../../catalog-requests'
import {
  type County,
  chosenAmong,
  countiesOf,
  findProviders,
  type MedicalProvider,
} from './medical-provider'

interface State {
  status: 'idle' | 'loading' | 'failed' | 'empty' | 'ok'
  /** Why the hospitals could not be read. Without it, "failed" means that there is no position. */
  failure?: string
  providers: MedicalProvider[]
  chosen: MedicalProvider | null
  emptyText: string
  /** The county that the family has picked by hand. */
  pickedRegion: number | null
  isPicking: boolean
}

const IDLE: State = {
  status: 'idle',
  providers: [],
  chosen: null,
  emptyText: '',
  pickedRegion: null,
  isPicking: false,
}

/** How long the family's city may take to be found, in ms, before there counts as none. */
const CITY_TIME = 1500

/**
 * Finds the hospitals to choose from, anew whenever the page comes into focus or the family is
 * served elsewhere.
 */
export function useHospitalPicker(isWanted: boolean, { cityId, regionId }: ServicePlace) {
  const isShown = useIsFocused() && isWanted
  const [state, setState] = useState(IDLE)
  const change = (part: Partial<State>) => setState((old) => ({ ...old, ...part }))
  // The newest lookup alone may answer.
  const { begin } = useNewest()
  const isLost = useRef(false)

  async function loadMedicalProviders(region?: number) {
    const isNewest = begin()
    change({ status: 'loading', failure: undefined })
    if (!cityId) {
      await new Promise((resolve) => setTimeout(resolve, CITY_TIME))
      if (isNewest()) change({ status: 'failed' })
      return
    }
    // A family that cannot be located has picked a county: a second attempt would only take time.
    const point = region && isLost.current ? null : await getCurrentLocation().catch(() => null)
    if (!isNewest()) return
    const isLocated = Boolean(point?.latitude && point.longitude)
    isLost.current = !isLocated
    if (!isLocated && !region) return change({ status: 'failed', providers: [] })
    const search = { cityId, regionId: region ?? regionId, point: isLocated ? point : null }
    const found = await findProviders(search).catch(apiErrorText)
    if (!isNewest()) return
    if (typeof found === 'string')
      return change({ status: 'failed', failure: found, providers: [] })
    setState((old) => ({
      ...old,
      ...found,
      status: found.providers.length > 0 ? 'ok' : 'empty',
      chosen: chosenAmong(found.providers, old.chosen),
    }))
  }

  const { data, error, refetch } = useScreenQuery({
    ...countiesOf(cityId),
    enabled: isWanted && Boolean(cityId),
  })

  const start = useEffectEvent(() => {
    change({ chosen: null, pickedRegion: null, isPicking: false })
    void loadMedicalProviders()
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: another place is another search
  useEffect(() => {
    if (!isShown) return
    start()
    return () => void begin()
  }, [isShown, cityId, regionId])

  return {
    ...state,
    // There are no counties to ask for without a city.
    counties: { data: cityId ? data : [], error, refetch },
    retry: () => void loadMedicalProviders(state.pickedRegion ?? undefined),
    choose: (chosen: MedicalProvider) => change({ chosen }),
    togglePicking() {
      change({ isPicking: !state.isPicking })
      if (cityId) void refetch()
    },
    pickCounty({ region_id }: County) {
      const region = Number(region_id)
      change({ pickedRegion: region, isPicking: false })
      void loadMedicalProviders(region)
    },
  }
}

export type HospitalPicker = ReturnType<typeof useHospitalPicker>
