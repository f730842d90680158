import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { consumeVerifyRetry, type VerifyRetry } from './verify-retry'

/** Hands the screen that comes back from a passed face check the action which waited for it. */
export function useVerifyRetry(replay: (retry: VerifyRetry) => void, isReady = true) {
  const isActive = useIsFocused() && isReady
  const onReturn = useEffectEvent(replay)
  useEffect(() => {
    const retry = isActive ? consumeVerifyRetry() : undefined
    if (retry) onReturn(retry)
  }, [isActive])
}
