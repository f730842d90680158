import { type ReactNode, useDeferredValue, useEffect, useState } from 'react'
import { View } from 'react-native'
import { localStore } from '@/core/storage/local-store'

const KEY = 'family_home_top_v1'

/** How long the rest of the home waits for what stands above it, in ms. */
const PATIENCE = 800
/** The time in ms after which a missing part loses the place that is kept for it. */
const GIVE_UP = 2500

/** How high the top was last time; null at the first visit. */
export async function recallTopHeight() {
  const text = await localStore.get(KEY).catch(() => null)
  return text ? Number(text) || 0 : null
}

type Props = {
  /** Whether all that belongs to the top has been read. */
  isSettled: boolean
  /** How high the top was last time. */
  kept: number | null
  top: ReactNode
  children: ReactNode
}

/**
 * Keeps the home from moving while it loads. What stands at its top comes bit by bit, and some of
 * it only now and then: it is given the height that it had last time.
 */
export function SteadyTop({ isSettled, kept, top, children }: Props) {
  const [height, setHeight] = useState(0)
  const [waited, setWaited] = useState(0)
  const [isOver, setOver] = useState(false)

  useEffect(() => {
    const timers = [PATIENCE, GIVE_UP].map((time) => setTimeout(() => setWaited(time), time))
    return () => {
      for (const timer of timers) clearTimeout(timer)
    }
  }, [])

  // The tips read the store too, whether they were closed. They asked before: once this reading is
  // done, so are theirs.
  useEffect(() => {
    if (!isSettled) return
    const end = () => setOver(true)
    localStore.get(KEY).then(end, end)
  }, [isSettled])

  useEffect(() => {
    if (isOver) localStore.set(KEY, String(Math.round(height))).catch(() => {})
  }, [isOver, height])

  const keepsPlace = !isOver && waited < GIVE_UP
  const showsRest = useDeferredValue(isOver || kept !== null || waited >= PATIENCE)
  return (
    <>
      <View style={{ minHeight: keepsPlace ? kept : 0 }}>
        {/* A top without a width lies under another screen: that is no height to keep. */}
        <View
          onLayout={({ nativeEvent: { layout } }) => layout.width !== 0 && setHeight(layout.height)}
        >
          {top}
        </View>
      </View>
      {showsRest ? children : null}
    </>
  )
}
