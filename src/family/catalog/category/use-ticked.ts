import { useEffect, useState } from 'react'
import { showAlert } from '@/core/dialogs/dialog-bus'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { onOrderPlaced } from '@/domain/orders/open-payment'
import { lockReason } from './combination-rules'

/**
 * Holds the services that are ticked for one order. They outlive tabs and trips to the checkout,
 * until that order is placed.
 */
export function useTicked(items: readonly CatalogItem[]) {
  /** The ticked ids, in the order in which they were ticked. */
  const [multiSelected, setMultiSelected] = useState<readonly number[]>([])
  useEffect(() => onOrderPlaced(() => setMultiSelected([])), [])
  const selected = items.filter(({ id }) => multiSelected.includes(id))
  const lockReasonOf = (item: CatalogItem) => lockReason(selected, item)
  const untick = (id: number) => setMultiSelected(multiSelected.filter((one) => one !== id))

  return {
    multiSelected,
    selected,
    lockReasonOf,
    untick,
    untickAll: () => setMultiSelected([]),
    toggleMulti(item: CatalogItem) {
      if (multiSelected.includes(item.id)) return untick(item.id)
      const reason = lockReasonOf(item)
      if (reason) return explainLock(reason)
      setMultiSelected([...multiSelected, item.id])
    },
  }
}

export function explainLock(reason: string) {
  void showAlert('无法组合下单', `${reason}\n\n请先取消已选中的冲突服务，或单独下单该服务。`)
}
