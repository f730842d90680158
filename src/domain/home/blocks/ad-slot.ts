import type { CustomAd } from './custom-ad/custom-ad'

/** One advertising place of the family app. */
export interface AdSlot {
  slot_code: string
  title?: string
  /** How long an item shows until the next one follows. */
  interval_seconds?: number
  items: AdSlotItem[]
}

export interface AdSlotItem {
  item_type: 'article' | 'product' | 'business' | 'image_ad' | 'link' | 'custom'
  target_id?: string
  link_url?: string
  title?: string
  /** The second line, which only the pictures of the housekeeping zone have. */
  subtitle?: string
  summary?: string
  image_url?: string
  /** The content of a custom item; others have none. */
  custom_data?: CustomAd
}
