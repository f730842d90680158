import type { CustomAd } from '@/domain/home/blocks/custom-ad/custom-ad'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'
import { shownAd } from './ads/shown-ads'
import { catalogItems, cityOfQuery, notOpen } from './items'
import { sampleAdSlots } from './sample-home-content'
import { sampleCarousel } from './sample-housekeeping'

/** What a tap on an item does depends on its type. */
export interface AdItem {
  item_type: 'article' | 'product' | 'business' | 'image_ad' | 'link' | 'custom'
  target_id?: string
  title?: string
  subtitle?: string
  summary?: string
  image_url?: string
  link_url?: string
  custom_data?: CustomAd
}

/** What one place of the apps shows, in one city or, without one, in every other. */
export interface AdSlot extends Row {
  slot_code: string
  title: string
  interval_seconds: number
  /** The first of `city_ids`. */
  city_id: number | null
  city_ids?: number[]
  /** Who made it. What headquarters has made for a city is read-only there. */
  source?: 'hq' | 'city'
  /** Of what a city has made: the instance that ran it then. */
  operator_id?: number
  /** An ad that is off gives way to others. "closed": the place itself is, and shows none of them. */
  status: 'on' | 'off' | 'closed'
  items: AdItem[]
  content_type?: 'image' | 'article'
  jump_target?: string
  sort_weight?: number
  /** "YYYY-MM-DD HH:mm" in China. */
  start_at?: string | null
  end_at?: string | null
  review_reject_reason?: string
  /** What a franchise city saves waits for headquarters; the apps do not get it meanwhile. */
  review_status?: 'pending' | 'approved' | 'rejected'
  submitted_at?: number
}

/** Whether an entry of the home shows: everywhere (0), or in a city that decides for itself. */
interface QuickEntrySetting extends Row {
  entry_key: string
  city_id: number
  enabled: boolean
}

export const adSlots = collection<AdSlot>('ad_slots')
export const quickEntries = collection<QuickEntrySetting>('quick_entry_settings')

/** What the home shows beside the services. */
export const homeContent: Area = {
  name: 'home-content',
  routes(api) {
    api.get('/api/v1/catalog/ads', 'public', (call) => {
      const { db, query } = call
      const city = cityOfQuery(db, query)
      const list = (query.get('slot') ?? '').split(',').flatMap((slot_code) => {
        return shownAd(call, db(adSlots).list({ slot_code }), city?.id) ?? []
      })
      return city === null ? notOpen(list) : list
    })

    api.get('/api/v1/catalog/quick-entries', 'public', ({ db, query }) => {
      const city = cityOfQuery(db, query)
      const settings = db(quickEntries).list(({ city_id }) => city_id === 0 || city_id === city?.id)
      return Object.fromEntries(
        settings
          .sort((a, b) => a.city_id - b.city_id)
          .map(({ entry_key, enabled }) => [entry_key, enabled]),
      )
    })
  },
  seedsAfter: ['catalog'],
  settings(db) {
    const itemNamed = (name: string) => db(catalogItems).find({ name })!
    for (const slot of sampleAdSlots(itemNamed)) db(adSlots).insert(slot)
    db(adSlots).insert(sampleCarousel)
    for (const entry_key of ['community-activity', 'festival-care']) {
      db(quickEntries).insert({ entry_key, city_id: 0, enabled: true })
    }
  },
}
