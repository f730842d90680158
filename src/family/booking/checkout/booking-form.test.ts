import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ServiceAddress } from '@/domain/elders/service-address'
import {
  type BookingForm,
  startForm,
  withElders,
  withItemToggled,
  withRecords,
} from './booking-form'
import { BOOKING_PARAMS, bookingRouteOf } from './booking-route'

const readBookingRoute = (link: Record<string, unknown>) =>
  bookingRouteOf(
    Object.fromEntries(
      Object.entries(BOOKING_PARAMS).map(([name, check]) => [name, check(link[name])]),
    ) as never,
  )

const elder = (id: number, name: string, medical_history = '') =>
  ({ id, name, medical_history }) as ElderRecord

const address = (id: number, area_id: number | null) => ({ id, area_id }) as ServiceAddress

const start = (changes: Partial<BookingForm> = {}) => ({
  ...startForm(readBookingRoute({})),
  ...changes,
})

const nothing = { categories: [], items: [] }

test.each([
  [{ itemIds: '3,x,0,5' }, [3, 5]],
  [{ itemIds: 'x', itemId: 7 }, [7]],
  [{ itemIds: 12 }, [12]],
  [{ itemId: 'Infinity' }, []],
  [{}, []],
])('%p selects %p', (params, itemIds) => {
  expect(readBookingRoute(params).itemIds).toEqual(itemIds)
})

test('options that a link brings count only as texts', () => {
  const specSelections = { 1: { a: '淋浴', b: ['洗头'], c: { d: 1 }, e: [{}] }, 2: null }
  expect(readBookingRoute({ specSelections }).specSelections).toEqual({
    1: { a: '淋浴', b: ['洗头'] },
    2: {},
  })
})

test('the first elder is selected until the family chooses by itself', () => {
  const elders = [elder(1, '林国栋'), elder(2, '陈桂芳')]
  const idsAfter = (changes: Partial<BookingForm>, records = elders) =>
    withRecords(start(changes), { ...nothing, elders: records }).elderIds
  expect(idsAfter({})).toEqual([1])
  expect(idsAfter({ eldersTouched: true })).toEqual([])
  expect(idsAfter({ elderIds: [2, 9, 1], eldersTouched: true })).toEqual([2, 1])
  expect(idsAfter({ elderIds: [9] })).toEqual([1])
  expect(idsAfter({ elderIds: [9], eldersTouched: true })).toEqual([])
  expect(idsAfter({}, [])).toEqual([])
})

test('without a choice of her own she books for who lives at the address', () => {
  const elders = [elder(1, '林国栋', '中风'), elder(2, '陈桂芳', '糖尿病')]
  const addresses = [{ ...address(5, 1), contact_name: '陈桂芳' }]
  const records = { ...nothing, elders, addresses, chosenAddressId: 5 }
  expect(withRecords(start(), records)).toMatchObject({ elderIds: [2], elderCondition: '糖尿病' })

  // What had followed from the records goes on following them, after a change of something else too.
  const idsFor = (changes: Partial<BookingForm>) =>
    withRecords(start({ elderIds: [1], ...changes }), records).elderIds
  expect(idsFor({})).toEqual([2])
  expect(idsFor({ eldersTouched: true })).toEqual([1])
  expect(idsFor({ elderCondition: '右手不便', isConditionTyped: true })).toEqual([1])
})

test('the condition follows the elders and their histories, and leaves alone what was typed', () => {
  const son = elder(1, '林国栋', '中风')
  const records = { ...nothing, elders: [son, elder(2, '陈桂芳')] }
  let form = withRecords(start(), records)
  expect(form.elderCondition).toBe('中风')

  const typed = { ...form, elderCondition: '中风，右手不便', isConditionTyped: true }
  expect(withRecords(typed, { ...records, elders: [elder(1, '林国栋', '骨折')] })).toBe(typed)

  form = withRecords({ ...withElders(typed, [1, 2]), eldersTouched: true }, records)
  expect(form.elderCondition).toBe('林国栋：中风；陈桂芳')
  form = withRecords(withElders(form, []), records)
  expect(form.elderCondition).toBe('林国栋：中风；陈桂芳')
  form = withRecords(withElders(form, [2]), records)
  expect(form.elderCondition).toBe('')
})

test('as many caregivers come as the elders need', () => {
  const counts = [[1], [1, 2], [1, 2, 3]].map((ids) => withElders(start(), ids).caregiverCount)
  expect(counts).toEqual([1, 2, 2])
  const two = withElders(start(), [1, 2])
  expect(withElders(two, [1]).caregiverCount).toBe(1)
  const chosen = { ...two, caregiverCount: 3, isCountChosen: true }
  expect(withElders(chosen, [1]).caregiverCount).toBe(2)
})

test.each([
  ['the first that is served', {}, 2],
  ['the one where the phone is', { currentAreaId: 30 }, 3],
  ['the first for a phone elsewhere', { currentAreaId: 99 }, 2],
  ['the one where the family wants to be served, wherever the phone is', { chosenAddressId: 4 }, 4],
  ['that one also when nobody comes there any more', { chosenAddressId: 1 }, 1],
  ['another one when that has been deleted', { chosenAddressId: 77 }, 3],
  ['none before the choice is known', { chosenAddressId: undefined }, null],
  ['what was ticked on the form', { form: 2, chosenAddressId: 4 }, 2],
])('a visit goes to %s', (_, { form = null, ...records }: Place, addressId) => {
  const addresses = [address(1, null), address(2, 20), address(3, 30), address(4, 40)]
  const place = {
    chosenAddressId: null,
    ...('chosenAddressId' in records && { currentAreaId: 30 }),
  }
  const all = { ...nothing, addresses, ...place, ...records }
  expect(withRecords(start({ addressId: form }), all).addressId).toBe(addressId)
})

type Place = { form?: number | null; chosenAddressId?: number; currentAreaId?: number }

test('the category is that of the selection, and one that is listed', () => {
  const items = [
    { id: 1, category_id: 1 },
    { id: 2, category_id: 3, biz_group: 'solo' },
  ] as CatalogItem[]
  const categories = [{ id: 1 }, { id: 3 }, { id: 6 }]
  const records = { items, categories }
  const form = withRecords(start({ itemIds: [2] }), records)
  expect(form.categoryId).toBe(3)
  expect(withRecords({ ...form, categoryId: 6 }, records).categoryId).toBe(3)
  const free = { ...withItemToggled(form, 2), categoryId: 6 }
  expect(withRecords(free, records)).toBe(free)
  expect(
    withRecords(start({ itemIds: [2], ...routeTo(6) }), { ...nothing, categories }).categoryId,
  ).toBe(6)
})

const routeTo = (categoryId: number) => ({ categoryId, seeksCategory: false })

test('a service that is deselected forgets its options', () => {
  const form = start({ itemIds: [1, 2], specSelections: { 1: { place: '淋浴' }, 2: { a: 'b' } } })
  const { itemIds, specSelections } = withItemToggled(form, 1)
  expect([itemIds, specSelections]).toEqual([[2], { 2: { a: 'b' } }])
})
