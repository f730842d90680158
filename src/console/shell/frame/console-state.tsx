import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { setApiNamespace, setEnteredCityId } from '@/core/api/api'
import { allOf, type Loadable } from '@/core/query/query-view'
import { useCachePerScope } from '@/core/query/use-cache-per-login'
import { useAuth } from '@/session/auth-context'
import { isFinancePage, isNationwidePage } from '../menus'
import { isHqAccount } from '../roles'
import { DelegateProvider, type DelegateState, useDelegate } from '../scope/delegate'
import { FinanceCityProvider, useFinanceCity } from '../scope/finance-city'
import { InspectProvider, useInspect, useInspectCheck } from '../scope/inspect'
import { type RegionScope, RegionScopeProvider, useRegionScope } from '../scope/region-scope'
import { currentProfile, type DelegateStatus, delegateStatus } from '../shell-requests'
import type { Namespace } from './admission'

type Props = {
  namespace: Namespace
  /** The screen in front, with its `inspect` parameter. */
  page: { path: string; inspect?: string }
  /**
   * Draws the console. `settled` has data once it is known for which city it reads and writes.
   * `isLikely` says that it most likely reads as it would now, for the saved login.
   */
  children: (settled: Loadable<unknown>, isLikely: boolean) => ReactNode
}

/** Settles for which city the logged-in account acts, and whether it may change anything. */
export function ConsoleState({ namespace, page, children }: Props) {
  const { profile } = useAuth()
  useLayoutEffect(() => {
    setApiNamespace(namespace)
    return () => setApiNamespace('admin')
  }, [namespace])
  return (
    <InspectProvider userId={profile?.id} path={page.path} parameter={page.inspect}>
      <Scoped namespace={namespace} page={page}>
        {children}
      </Scoped>
    </InspectProvider>
  )
}

/** Locks the data scope to the city that is inspected. */
function Scoped({ namespace, page, children }: Props) {
  const { profile } = useAuth()
  const { inspect } = useInspect()
  const locked: RegionScope | undefined = inspect
    ? {
        type: 'city',
        regionId: inspect.regionId,
        province: inspect.province,
        cityLabel: inspect.city || inspect.regionName,
      }
    : undefined
  return (
    <RegionScopeProvider
      userId={profile?.id}
      lockedScope={locked}
      canChoose={namespace === 'admin' && !isNationwidePage(page.path)}
    >
      <CityState namespace={namespace} page={page}>
        {children}
      </CityState>
    </RegionScopeProvider>
  )
}

function CityState({ namespace, page, children }: Props) {
  // Headquarters' finance has a choice of city of its own.
  const isFinance = isFinancePage(page.path)
  const isHq = isHqAccount(useAuth().profile)
  const { data, error, refetch, isFetchedAfterMount } = useQuery({
    ...delegateStatus(namespace),
    enabled: isHq,
  })
  const status = isHq ? (isFetchedAfterMount ? data : undefined) : NOT_ENTERED
  const { locked, city } = useRegionScope()
  // An inspection stays in the city of its route, whichever one another window has entered since. Until
  // that city is known, the page stands in none: the regions of another would lack it.
  const entered = page.inspect
    ? { ...status, city_id: locked ? city?.id : null, city_name: city?.name }
    : status
  const delegate = delegateState(entered ?? NOT_ENTERED, locked)
  const enteredCity = entered ? (delegate.delegateCityId ?? 0) : null
  useLayoutEffect(() => {
    setEnteredCityId(enteredCity)
    return () => setEnteredCityId(null)
  }, [enteredCity])
  return (
    <DelegateProvider value={delegate}>
      <FinanceCityProvider isFinance={isFinance} isLocked={locked}>
        <Settled
          namespace={namespace}
          isFinance={isFinance}
          status={{ data: status, error, refetch }}
        >
          {children}
        </Settled>
      </FinanceCityProvider>
    </DelegateProvider>
  )
}

const NOT_ENTERED: DelegateStatus = {}

function delegateState(status: DelegateStatus, isInspecting: boolean): DelegateState {
  const isDelegate = !!status.delegating && Number(status.city_id) > 0
  const isReadonly = isInspecting || (isDelegate && status.mode === 'inspect')
  return {
    isDelegate,
    isInspect: isReadonly,
    isReadonly,
    editable: !isReadonly,
    delegateCityId: isDelegate ? Number(status.city_id) : null,
    delegateCityName: isDelegate ? (status.city_name ?? null) : null,
  }
}

const when = (isDone: boolean) => ({ data: isDone || undefined, error: null, refetch: () => {} })

function Settled({
  namespace,
  isFinance,
  status,
  children,
}: Omit<Props, 'page'> & { isFinance: boolean; status: Loadable<unknown> }) {
  const { regionParam, locked, settled: stored } = useRegionScope()
  const { delegateCityId } = useDelegate()
  const financeCity = useFinanceCity().value
  const rights = when(useCurrentRights())
  const chosen = allOf({ stored, inspect: useInspectCheck() })
  const settled = allOf({ status, rights, chosen })
  // A branch's console waits for the city that headquarters has entered. For all others only the
  // rights may have changed, or a page is left anyway.
  const isHq = isHqAccount(useAuth().profile)
  const isLikely = chosen.data !== undefined && (namespace === 'admin' || !isHq)
  const money = isFinance && !locked ? financeCity : regionParam
  const scope = [namespace, regionParam, locked, delegateCityId, money].join()
  useCachePerScope(settled.data || isLikely ? scope : undefined)
  return children(settled, isLikely)
}

/**
 * Reads the account's rights: one that was granted or withdrawn counts without a new login. True
 * once they have been asked for: when that fails, those of the login do, for the backend has the
 * last word anyway.
 */
function useCurrentRights() {
  const { setProfile } = useAuth()
  const { data, isPending } = useQuery(currentProfile)
  const profile = data?.profile
  const [isAsked, setAsked] = useState(false)
  const take = useEffectEvent(setProfile)
  useEffect(() => {
    if (profile) take(profile)
    if (!isPending) setAsked(true)
  }, [profile, isPending])
  return isAsked
}
