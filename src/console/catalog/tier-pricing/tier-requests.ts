import { queryOptions } from '@tanstack/react-query'
import { read, readList, write } from '@/core/api/request'
import { itemPath } from '../catalog-requests'
import type { PricingRegionNode, RegionPriceConfig, RegionPricing } from './tier-types'

export const pricingTree = queryOptions({
  queryKey: ['console', 'catalog', 'regions-tree'],
  queryFn: () => readList<PricingRegionNode>('/api/v1/admin/catalog/regions/tree', { at: 'roots' }),
})

export const regionPricing = (itemId: number) =>
  queryOptions({
    queryKey: ['console', 'catalog', 'region-pricing', itemId],
    queryFn: () => read<RegionPricing>(`${itemPath(itemId)}/region-pricing`, { needs: 'base' }),
    // A tier is saved whole: an old answer would bring old values back.
    gcTime: 0,
  })

export type TierChange =
  | { action: 'save' | 'apply'; regionId: number; payload: RegionPriceConfig }
  | { action: 'reset'; regionId: number }

/**
 * Changes the prices below a region: "apply" and "reset" reach all that lies below it, and leave
 * its own tier alone.
 */
export const changeTiers = (itemId: number, change: TierChange) =>
  change.action === 'save'
    ? write(`${itemPath(itemId)}/region-config`, {
        method: 'PUT',
        body: { regionId: change.regionId, ...change.payload },
      })
    : write(`${itemPath(itemId)}/region-batch`, { body: change })
