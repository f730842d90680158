import { useFocusEffect } from 'expo-router'
import { useCallback, useSyncExternalStore } from 'react'
import type { CaregiverOrder } from '../caregiver-order'

/** The open orders that came last: those of which the voice has spoken. */
let newIds: ReadonlySet<number> = new Set()
const watchers = new Set<() => void>()

export function markNew(orders: Pick<CaregiverOrder, 'id'>[]) {
  newIds = new Set(orders.map(({ id }) => id))
  for (const watcher of watchers) watcher()
}

function watch(watcher: () => void) {
  watchers.add(watcher)
  return () => void watchers.delete(watcher)
}

/** The new orders, for a screen that shows them: once she has left it they are new no more. */
export function useNewOrders() {
  useFocusEffect(useCallback(() => () => markNew([]), []))
  return useSyncExternalStore(watch, () => newIds)
}
