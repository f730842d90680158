import { useFocusEffect } from 'expo-router'
import { useCallback, useSyncExternalStore } from 'react'
import { createSignal } from '@/core/signal'
import type { CaregiverOrder } from '../caregiver-order'

/** The open orders that have come since she last left a screen that shows them. */
let newIds: ReadonlySet<number> = new Set()
const changes = createSignal()

export function markNew(orders: Pick<CaregiverOrder, 'id'>[]) {
  setNew([...newIds, ...orders.map(({ id }) => id)])
}

export const forgetNew = () => setNew([])

function setNew(ids: number[]) {
  newIds = new Set(ids)
  changes.emit()
}

/** The new orders, for a screen that shows them: once she has left it they are new no more. */
export function useNewOrders() {
  useFocusEffect(useCallback(() => forgetNew, []))
  return useSyncExternalStore(changes.listen, () => newIds)
}
