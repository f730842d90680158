import { DAY, localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'
import { catalogItems, cityOfQuery, notOpen } from './items'
import { sampleAdSlots, sampleArticles } from './sample-home-content'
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
  custom_data?: Record<string, unknown>
}

/** What one place of the apps shows, in one city or, without one, in every other. */
export interface AdSlot extends Row {
  slot_code: string
  title: string
  interval_seconds: number
  city_id: number | null
  status: 'on' | 'off'
  items: AdItem[]
  /** What a franchise city saves waits for headquarters; the apps do not get it meanwhile. */
  review_status?: 'pending' | 'approved' | 'rejected'
}

interface Article extends Row {
  title: string
  summary: string
  category: string
  cover_url: string
  read_count: number
  created_at: string
}

/** Whether an entry of the home shows: everywhere (0), or in a city that decides for itself. */
interface QuickEntrySetting extends Row {
  entry_key: string
  city_id: number
  enabled: boolean
}

export const adSlots = collection<AdSlot>('ad_slots')
const articles = collection<Article>('articles')
export const quickEntries = collection<QuickEntrySetting>('quick_entry_settings')

/** What the home shows beside the services. */
export const homeContent: Area = {
  name: 'home-content',
  routes(api) {
    api.get('/api/v1/catalog/ads', 'public', ({ db, query }) => {
      const city = cityOfQuery(db, query)
      const list = (query.get('slot') ?? '').split(',').flatMap((slot_code) => {
        const slots = db(adSlots).list(
          { slot_code, status: 'on' },
          ({ review_status = 'approved' }) => review_status === 'approved',
        )
        const slot =
          slots.find(({ city_id }) => city_id !== null && city_id === city?.id) ??
          slots.find(({ city_id }) => city_id === null)
        return slot ? pick(slot, ['id', 'slot_code', 'title', 'interval_seconds', 'items']) : []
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

    api.get('/api/v1/catalog/articles', 'public', ({ db, query }) => {
      const list = db(articles).list().reverse()
      return cityOfQuery(db, query) === null ? notOpen(list) : list
    })
  },
  seedsAfter: ['catalog'],
  seed(db, { now }) {
    const itemNamed = (name: string) => db(catalogItems).find({ name })!
    for (const slot of sampleAdSlots(itemNamed)) db(adSlots).insert(slot)
    db(adSlots).insert(sampleCarousel)
    for (const { daysAgo, ...article } of sampleArticles) {
      const created_at = localTime(now - daysAgo * DAY)
      db(articles).insert({ ...article, created_at })
    }
    for (const entry_key of ['community-activity', 'festival-care']) {
      db(quickEntries).insert({ entry_key, city_id: 0, enabled: true })
    }
  },
}
