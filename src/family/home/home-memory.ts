import { useEffect, useState } from 'react'
import { localStore } from '@/core/storage/local-store'
import type { HomeAnswers } from './home-requests'

/** The home as it was last loaded. It holds nothing of the family's own. */
const KEY = 'family_home_v1'

export function rememberHome(home: HomeAnswers) {
  localStore.set(KEY, JSON.stringify(home)).catch(() => {})
}

export async function recallHome(): Promise<HomeAnswers | undefined> {
  try {
    return JSON.parse((await localStore.get(KEY)) ?? 'null') ?? undefined
  } catch {
    return undefined
  }
}

/** What the home shows until its first answers are there: undefined until it is read, then or null. */
export function useRememberedHome(): HomeAnswers | null | undefined {
  const [home, setHome] = useState<HomeAnswers | null>()
  useEffect(() => {
    let isWanted = true
    recallHome().then((recalled) => isWanted && setHome(recalled ?? null))
    return () => {
      isWanted = false
    }
  }, [])
  return home
}
