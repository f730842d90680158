import { useEffect, useState } from 'react'
import { localStore } from '@/core/storage/local-store'
import type { HomeAnswers } from './home-requests'

/** The home as it was last shown. It holds nothing of the family's own. */
const KEY = 'family_home_v1'

type RememberedHome = HomeAnswers & {
  /** Its city is that of the family's address, wherever the phone is. */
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

/** What the home shows until its first answers are there: undefined until it is read, then or null. */
export function useRememberedHome(): RememberedHome | null | undefined {
  const [home, setHome] = useState<RememberedHome | null>()
  useEffect(() => {
    let isWanted = true
    recallHome().then((recalled) => isWanted && setHome(recalled ?? null))
    return () => {
      isWanted = false
    }
  }, [])
  return home
}
