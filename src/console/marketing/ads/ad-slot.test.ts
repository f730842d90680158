import { type AdSlot, recordOf } from './ad-slot'

test('a city opens its own ad, not one for several cities that a backend lists before it', () => {
  const ad = { slot_code: 'family_home_mid_1', title: '', status: 'on', city_id: 1 } as const
  const ofSeveral: AdSlot = { ...ad, id: 1, city_ids: [1, 2] }
  const own: AdSlot = { ...ad, id: 2, city_ids: [1] }
  expect(recordOf([ofSeveral, own], ad.slot_code, 1)).toBe(own)
  expect(recordOf([ofSeveral], ad.slot_code, 1)).toBe(ofSeveral)
})
