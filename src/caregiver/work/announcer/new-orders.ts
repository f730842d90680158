import { useFocusEffect } from 'expo-router'
import { useCallback, useSyncExternalStore } from 'react'
import type { CaregiverOrder } from '../caregiver-order'

/** The open orders that have come since she last left a screen that shows them. */
let newIds: ReadonlySet<number> = new Set()
const watchers = new Set<() => void>()

export function markNew(orders: Pick<CaregiverOrder, 'id'>[]) {
  setNew([...newIds, ...orders.map(({ id }) => id)])
}

export const forgetNew = () => setNew([])

function setNew(ids: number[]) {
  newIds = new Set(ids)
  for (const watcher of watchers) watcher()
}

function watch(watcher: () => void) {
  watchers.add(watcher)
  return () => void watchers.delete(watcher)
}

/** The new orders, for a screen that shows them: once she has left it they are new no more. */
export function useNewOrders() {
  useFocusEffect(useCallback(() => forgetNew, []))
  return useSyncExternalStore(watch, () => newIds)
}
