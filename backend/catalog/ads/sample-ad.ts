import type { AdSlot } from '../home-content'

/** Chongqing is a franchise: its ad waits for headquarters. */
export const sampleFranchiseAd: Omit<AdSlot, 'id'> = {
  slot_code: 'family_home_mid_2',
  title: '山城长者助餐月',
  interval_seconds: 3,
  city_id: 2,
  city_ids: [2],
  source: 'city',
  operator_id: 2,
  status: 'on',
  review_status: 'pending',
  items: [
    {
      item_type: 'image_ad',
      title: '热饭送上门',
      image_url: '/sample/ad-meal.webp',
      target_id: 'article:3',
    },
  ],
}
