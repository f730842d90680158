import { useQuery } from '@tanstack/react-query'
import { createContext, type ReactNode, use, useEffect, useEffectEvent, useState } from 'react'
import { ApiError } from '@/core/api/api'
import type { Loadable } from '@/core/query/query-view'
import { IN_EVERY_SCOPE } from '@/core/query/use-cache-per-login'
import { asNumber } from '@/core/router/params'
import { type Path, stripInspectOnNextNavigation, useSafeRouter } from '@/core/router/safe-router'
import { storedJson } from '@/core/storage/stored-json'
import { safeToast } from '@/core/toast/toast'
import { readRegions } from '../shell-requests'
import { useDelegate } from './delegate'

type InspectedRegion = { regionId: number; regionName: string; city: string; province: string }

type InspectState = {
  isInspect: boolean
  /** Nothing may be written: screens hide or refuse what does. */
  isReadonly: boolean
  inspect: InspectedRegion | null
  enterInspect: (region: InspectedRegion) => void
  exitInspect: () => void
}

const InspectContext = createContext<InspectState>({
  isInspect: false,
  isReadonly: false,
  inspect: null,
  enterInspect: () => {},
  exitInspect: () => {},
})

export function useInspect(): InspectState {
  const state = use(InspectContext)
  return useDelegate().isReadonly ? { ...state, isReadonly: true } : state
}

const CheckContext = createContext<Loadable<true>>({ data: true, error: null, refetch: () => {} })

/**
 * The check of the route. It has data once it is known whether the route names a city that can be
 * inspected.
 */
export const useInspectCheck = () => use(CheckContext)

/**
 * The region to inspect; null for one that has no back office, and for an account that may not look
 * into one.
 */
async function resolveRegionMeta(id: number): Promise<InspectedRegion | null> {
  const regions = await readRegions().catch((error) => {
    if (error instanceof ApiError && error.status === 403) return []
    throw error
  })
  const found = regions.find(
    (one) => Number(one.region_id) === id && one.is_enable && Number(one.master_count) > 0,
  )
  if (!found) return null
  const { region_name, city, province } = found
  return { regionId: id, regionName: region_name ?? '', city: city ?? '', province: province ?? '' }
}

type Props = {
  userId?: number | string
  /** The path of the screen in front, with its `inspect` parameter. */
  path: string
  parameter?: string
  children: ReactNode
}

export function InspectProvider({ userId, path, parameter, children }: Props) {
  const router = useSafeRouter()
  const id = asNumber(parameter) ?? 0
  const { data, error, refetch } = useQuery({
    queryKey: ['console', 'inspected', id],
    queryFn: () => resolveRegionMeta(id),
    enabled: id > 0,
    meta: IN_EVERY_SCOPE,
    gcTime: 0,
  })
  const named = id > 0 ? data : null
  const isRefused = !!parameter && named === null

  // What is entered or left by hand holds until the next navigation.
  const place = `${path}?${parameter}`
  const [byHand, setByHand] = useState<{ place: string; region: InspectedRegion | null }>()
  if (byHand && byHand.place !== place) setByHand(undefined)
  const inspect = byHand ? byHand.region : (named ?? null)

  // The region may have been closed since the last page.
  const checkAgain = useEffectEvent((_: string) => id > 0 && refetch({ cancelRefetch: false }))
  useEffect(() => void checkAgain(path), [path])

  const refuse = useEffectEvent(() => {
    safeToast('info', '该点位暂未开通后台，无法进入巡检')
    stripInspectOnNextNavigation()
    router.replace(path as Path)
  })
  useEffect(() => {
    if (isRefused) refuse()
  }, [isRefused])

  const key = `admin_inspect_${userId ?? 'anon'}`
  useEffect(() => {
    void (inspect ? storedJson.set(key, inspect) : storedJson.remove(key))
  }, [key, inspect])

  const state: InspectState = {
    isInspect: inspect !== null,
    isReadonly: inspect !== null,
    inspect,
    enterInspect: (region) => setByHand({ place, region }),
    exitInspect: () => setByHand({ place, region: null }),
  }
  const isSettled = !parameter || !!named
  return (
    <InspectContext value={state}>
      <CheckContext value={{ data: isSettled || undefined, error, refetch }}>
        {children}
      </CheckContext>
    </InspectContext>
  )
}
