import type { CustomAd } from './custom-ad/custom-ad'

/** One advertising place of the family app. */
export interface AdSlot {
  slot_code: string
  title?: string
  /** Until the next item follows. */
  interval_seconds?: number
  items: AdSlotItem[]
}

export interface AdSlotItem {
  item_type: 'article' | 'product' | 'business' | 'image_ad' | 'link' | 'custom'
  target_id?: string
  link_url?: string
  title?: string
  /** Of the housekeeping zone's pictures. */
  subtitle?: string
  summary?: string
  image_url?: string
  /** Of custom items. */
  custom_data?: CustomAd
}
