import type { CaregiverOrder } from '../caregiver-order'
import { grabAddress, grabList, type SortKey, serviceTypes } from './grab-list'

const order = (
  id: number,
  name: string,
  estimatedIncome: number | null,
  lat?: number,
): CaregiverOrder => ({
  id,
  status: 'pending_dispatch',
  items_snapshot: [{ name }, { name: '陪聊' }],
  estimatedIncome,
  address_snapshot: { lat, lng: 104 },
})
const orders = [
  order(1, '助浴', 80),
  order(2, '理发', null, 30.2),
  order(3, '助浴', 80, 30.1),
  order(4, '', 120, 30.3),
]
const here = { latitude: 30, longitude: 104 }

test.each<[string, SortKey, typeof here | undefined, number[]]>([
  ['all', 'distance', here, [3, 2, 4, 1]],
  ['all', 'distance', undefined, [1, 2, 3, 4]],
  ['all', 'income', here, [4, 1, 3, 2]],
  ['助浴', 'distance', here, [3, 1]],
  ['陪聊', 'distance', here, []],
])('%s by %s from %j', (type, by, own, ids) => {
  expect(grabList(orders, type, by, own).map(({ id }) => id)).toEqual(ids)
})

test('the types are those of the first items, and the one that is chosen', () => {
  expect(serviceTypes(orders, 'all')).toEqual(['助浴', '理发'])
  expect(serviceTypes([], '理发')).toEqual(['理发'])
})

test.each([
  ['锦江区', '春熙路 8 号', '锦江区春熙路 8 号'],
  ['锦江区', '锦江区', '锦江区'],
  [null, '春熙路 8 号', '春熙路 8 号'],
])('the address of %j and %j', (district, detail, text) => {
  expect(grabAddress({ ...orders[0]!, address_snapshot: { district, detail } })).toBe(text)
})
