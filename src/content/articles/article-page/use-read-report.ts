import { useIsFocused } from 'expo-router'
import { useEffect, useRef } from 'react'
import type { ScrollViewProps } from 'react-native'
import { useAuth } from '@/session/auth-context'
import { reportRead } from '../article-requests'

/** Tells at the end of each visit how long and how far was read. It gives the page's scroll props. */
export function useReadReport(id: number | undefined, source = 'direct') {
  const isFocused = useIsFocused()
  const { token } = useAuth()
  const deepest = useRef(0)
  const reader = isFocused ? (token ?? 'guest') : undefined

  useEffect(() => {
    if (!id || !reader) return
    const start = Date.now()
    deepest.current = 0
    return () => {
      const duration = Math.round((Date.now() - start) / 1000)
      if (duration >= 1) reportRead(id, { duration, scroll_percent: deepest.current, source })
    }
  }, [id, reader, source])

  return {
    scrollEventThrottle: 200,
    onScroll({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) {
      if (contentSize.height <= layoutMeasurement.height) return
      const seen = (contentOffset.y + layoutMeasurement.height) / contentSize.height
      deepest.current = Math.max(deepest.current, Math.min(100, Math.round(seen * 100)))
    },
  } satisfies ScrollViewProps
}
