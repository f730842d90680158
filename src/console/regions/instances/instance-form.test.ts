import { regionValue } from '../cascader/region-value'
import { createBody, instanceFormOf, rootCandidates } from './instance-form'
import type { RegionInstance } from './instance-requests'

const YUZHONG = { code: '500103', name: '渝中区' }
const CHONGQING = {
  code: '500000000000',
  name: '重庆市',
  children: [
    { code: '500200', name: '县' },
    { code: '500100', name: '市辖区', children: [YUZHONG] },
  ],
}

test.each(CHONGQING.children)('$name of a municipality is the municipality', (placeholder) => {
  const form = { ...instanceFormOf(undefined, []), division: regionValue(CHONGQING, placeholder) }
  expect(createBody(form)).toMatchObject({
    city: '重庆市',
    cityCode: '500000',
    orgRootId: 0,
    autoCreateOrgRoot: true,
  })
})

test.each([
  [{ city: '重庆市' }, ['500100', '']],
  [{ city: '重庆市', county: '渝中区' }, ['500100', '500103']],
  [{ city: '重庆市', county: '没有的区' }, undefined],
  [{ city: '万州市' }, undefined],
])('the stored names %j are found as %j', (names, codes) => {
  const { division } = instanceFormOf({ province: '重庆市', ...names } as RegionInstance, [
    CHONGQING,
  ])
  expect(division && [division.cityCode, division.districtCode]).toEqual(codes)
})

test('roots are the city, its districts and areas, depth first; another level ends its branch', () => {
  const orgs = [
    { id: 1, name: '成都市', level: 'city' },
    { id: 2, name: '', level: 'district', parent_id: 1 },
    { id: 3, name: '', level: 'district', parent_id: 1 },
    { id: 4, name: '', level: 'area', parent_id: 2 },
    { id: 5, name: '', level: 'hospital', parent_id: 2 },
    { id: 6, name: '', level: 'area', parent_id: 5 },
  ]
  expect(rootCandidates(orgs, '成都市').map(({ id }) => id)).toEqual([1, 2, 4, 3])
})
