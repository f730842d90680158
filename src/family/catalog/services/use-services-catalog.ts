import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { AppState } from 'react-native'
import { useNewest } from '@/core/use-newest'
import { loadServices, readCopy, type ServicesCatalog, saveCopy } from './services-catalog'

const PERIOD = 3000

/**
 * The catalogue as it is on sale now: first what the device remembers of it, then what the backend
 * says, again and again while the screen is in focus. A failure leaves what is shown.
 */
export function useServicesCatalog() {
  const isFocused = useIsFocused()
  const [shown, setShown] = useState<{ text: string; catalog: ServicesCatalog }>()
  const [isLoading, setIsLoading] = useState(true)
  const [refreshing, setRefreshing] = useState(false)
  const tag = useRef<string>(null)
  const { begin } = useNewest()
  const isRunning = useRef(false)

  function show(catalog: ServicesCatalog) {
    const text = JSON.stringify(catalog)
    // Most loads bring nothing new: then nothing is drawn again.
    setShown((old) => (old?.text === text ? old : { text, catalog }))
  }

  async function load(isForced: boolean) {
    const isNewest = begin()
    isRunning.current = true
    const copy = isForced ? null : await readCopy()
    if (copy && !shown) show(copy)
    const loaded = await loadServices(copy, tag.current).catch(() => null)
    if (!isNewest()) return
    if (loaded) {
      show(loaded.catalog)
      // A tag must never name other items than the copy holds.
      tag.current = (await saveCopy(loaded.catalog)) ? loaded.tag : null
    }
    isRunning.current = false
    setIsLoading(false)
  }

  const tick = useEffectEvent(() => {
    if (!isRunning.current && AppState.currentState !== 'background') void load(false)
  })

  useEffect(() => {
    if (!isFocused) return
    tick()
    const timer = setInterval(tick, PERIOD)
    return () => clearInterval(timer)
  }, [isFocused])

  return {
    catalog: shown?.catalog,
    /** Nothing to show yet, but it may still come. */
    isLoading: isLoading && !shown,
    pull: {
      refreshing,
      async onRefresh() {
        setRefreshing(true)
        await load(true)
        setRefreshing(false)
      },
    },
  }
}
