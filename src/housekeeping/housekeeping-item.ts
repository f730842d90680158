import type { CatalogItem } from '@/domain/catalog/catalog-item'

/** A service of the housekeeping zone. Only its own page is told its block and its provider. */
export interface HousekeepingItem extends CatalogItem {
  subtitle?: string
  created_at?: string
  supports_monthly?: boolean
  block_name?: string
  provider_name?: string
  provider_code?: string
}
