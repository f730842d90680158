import { useEffect, useState } from 'react'
import { chinaToday } from '@/core/format/china-time'
import { localStore } from '@/core/storage/local-store'

/**
 * Remembers that a tip was closed, for the rest of the day or for good. The tip must stay hidden
 * until `isRead` says that the device's memory of it has been read.
 */
export function useDismissal(key: string, lasts: 'today' | 'for good' = 'today') {
  // The day may change while the tip is on screen: it is asked for at every drawing.
  'use no memo'
  const [stored, setStored] = useState<string | null>()
  const closed = lasts === 'today' ? chinaToday() : '1'

  useEffect(() => {
    let isMounted = true
    localStore.get(key).then(
      (text) => isMounted && setStored((chosen) => (chosen === undefined ? text : chosen)),
      () => {},
    )
    return () => {
      isMounted = false
    }
  }, [key])

  function dismiss() {
    setStored(closed)
    localStore.set(key, closed).catch(() => {})
  }
  return { isOpen: stored !== undefined && stored !== closed, dismiss }
}
