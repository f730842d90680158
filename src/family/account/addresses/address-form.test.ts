import type { ServiceAddress } from '@/domain/elders/service-address'
import {
  type Asked,
  addressSaveBody,
  changesByPosition,
  formOfAddress,
  newAddressForm,
} from './address-form'

const HERE = { latitude: 30.65, longitude: 104.08 }
const PLACE = { poi: '锦华苑', roadAddress: '红星路三段26号', regionCode: '510104' }

const found = (typed = '', asked: Asked = 'by itself') => {
  const form = { ...newAddressForm(), detail: typed, area: { id: 7, name: '春熙路片区' } }
  return { ...form, ...changesByPosition(form, HERE, PLACE, asked) }
}
const saved = (detail: string) =>
  formOfAddress({
    detail,
    city: '成都市',
    lat: 30.65,
    lng: 104.08,
    has_elevator: 'no',
  } as ServiceAddress)

test.each([
  ['a found place with its door', found(), '锦华苑5号楼101', true],
  ['its street with the door', found(), '红星路三段26号5号楼101', true],
  ["the parents' home, written at the office", found(), '牛王庙街12号2单元', false],
  ['another number of the street', found(), '红星路三段108号', false],
  ['a text that was there before the position', found('牛王庙街12号'), '牛王庙街12号', false],
  ['one for which it was asked', found('牛王庙街12号', 'by the user'), '牛王庙街12号', true],
  [
    'a text for a point without one',
    newAddressForm({ lat: 30.65, lng: 104.08 }),
    '东大街1号',
    true,
  ],
  ['a saved address as it is', saved('成都市锦华苑3号楼501'), '锦华苑3号楼501', true],
  ['another door of the same estate', saved('锦华苑3号楼501'), '锦华苑5号楼101', true],
  ['the home that he moves to', saved('锦华苑3号楼501'), '水碾河路8号', false],
])('%s: whether it keeps the point', (_, form, detail, isKept) => {
  const { lat, areaId, hasElevator } = addressSaveBody({ ...form, detail })
  expect(lat).toBe(isKept ? 30.65 : null)
  // The old building's stairs would be charged at the new one.
  if (!isKept) expect([areaId, hasElevator]).toEqual([undefined, null])
})
