import { useEffect, useState } from 'react'
import { localStore } from '@/core/storage/local-store'
import { restoreCity } from '@/device/city/current-city-store'
import type { HomeAnswers } from './home-requests'
import { recallTopHeight } from './steady-top'

/** The key of the home as it was last shown. What lies there holds nothing of the family's own. */
const KEY = 'family_home_v3'

type RememberedHome = HomeAnswers & {
  /** Whether the home's city is that of the family's address, wherever the phone is. */
  isForAddress?: boolean
}

export function rememberHome(home: RememberedHome) {
  localStore.set(KEY, JSON.stringify(home)).catch(() => {})
}

export async function recallHome(): Promise<RememberedHome | undefined> {
  try {
    return JSON.parse((await localStore.get(KEY)) ?? 'null') ?? undefined
  } catch {
    return undefined
  }
}

export interface LastVisit {
  /** What the home shows until its first answers are there. */
  home?: RememberedHome
  topHeight: number | null
}

/** Gives what the device remembers of the last visit; undefined until it is read. */
export function useLastVisit() {
  const [last, setLast] = useState<LastVisit>()
  useEffect(() => {
    // The saved city too: coming a moment after the home, it would have it drawn twice.
    Promise.all([recallHome(), recallTopHeight(), restoreCity()]).then(([home, topHeight]) =>
      setLast({ home, topHeight }),
    )
  }, [])
  return last
}
