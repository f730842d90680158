import type { AdSlot } from './home-content'
import type { ItemRecord } from './items'

/** One service each. The trial bath has no other way into the booking than its ad. */
const OFFERS = [
  { service: '首次体验上门助浴', title: '助浴首单', picture: 'bath' },
  { service: '居家助餐', title: '居家助餐', picture: 'meal' },
  { service: '居家安全巡检', title: '安全巡检', picture: 'safety' },
]

export const sampleAdSlots = (itemNamed: (name: string) => ItemRecord) =>
  OFFERS.map(({ service, title, picture }, at): Omit<AdSlot, 'id'> => {
    const { id } = itemNamed(service)
    return {
      slot_code: `family_home_mid_${at + 1}`,
      title,
      interval_seconds: 4,
      city_id: null,
      status: 'on',
      items: [
        {
          item_type: 'image_ad',
          target_id: `service:${id}`,
          title,
          image_url: `/sample/ad-${picture}.webp`,
        },
      ],
    }
  })
