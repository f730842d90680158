import {
  dedupeAddressText,
  dedupRegionParts,
  joinAddress,
  stripAddressRegionPrefix,
} from './address'

const beijing = { province: '北京市', city: '北京市', district: '朝阳区' }

test.each([
  ['北京市北京市朝阳区建国路1号', '建国路1号'],
  [' 朝阳区 建国路1号', '建国路1号'],
  ['朝阳区', '朝阳区'],
  ['建国路1号', '建国路1号'],
  ['朝阳区府路1号', '朝阳区府路1号'],
  [null, ''],
])('the street of %p is %p', (detail, street) => {
  expect(stripAddressRegionPrefix(detail, beijing)).toBe(street)
})

test('a city that says nothing new is left out', () => {
  expect(dedupRegionParts('北京市', '北京市', '朝阳区')).toEqual(['北京市', '朝阳区'])
  expect(dedupRegionParts('北京市', '市辖区', ' ')).toEqual(['北京市'])
  expect(dedupRegionParts('浙江省', '杭州市', '西湖区')).toEqual(['浙江省', '杭州市', '西湖区'])
})

test.each([
  ['北京市市辖区朝阳区', '北京市朝阳区'],
  ['北京市 北京市朝阳区', '北京市朝阳区'],
  ['杭州市杭州市西湖区西湖区文三路', '杭州市西湖区文三路'],
  ['文三路  1号', '文三路 1号'],
  ['中山路12 2单元302', '中山路12 2单元302'],
  ['阳光小区 区府路8号5栋', '阳光小区 区府路8号5栋'],
  ['成都市成都市场街8号', '成都市成都市场街8号'],
  ['幸福里3-2 2-201', '幸福里3-2 2-201'],
  [undefined, ''],
])('%p is cleaned to %p', (text, clean) => {
  expect(dedupeAddressText(text)).toBe(clean)
})

test('an address record reads as one line', () => {
  const address = {
    province: '北京市',
    city: '市辖区',
    district: '朝阳区',
    detail: '朝阳区建国路1号',
    areaName: '望京片区',
  }
  expect(joinAddress(address)).toBe('北京市朝阳区建国路1号')
  expect(joinAddress(address, { withAreaName: true })).toBe('北京市朝阳区（望京片区）建国路1号')
  expect(joinAddress({ area_name: '望京片区', areaName: '', detail: '1号楼' })).toBe(
    '望京片区1号楼',
  )
  expect(joinAddress({})).toBe('-')
  expect(joinAddress(null)).toBe('')
})
