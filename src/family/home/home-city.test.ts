import type { CurrentCity, CurrentCityState } from '@/device/city/current-city'
import type { ServiceCity } from '@/device/city/service-city'
import { cityLabelOf, cityNoticesOf, homeCityOf } from './home-city'

const city = (fields: Partial<CurrentCity> = {}): CurrentCity => ({
  city_id: 1,
  city_name: '成都市',
  area_id: null,
  area_name: null,
  precise: true,
  manual: false,
  supported: true,
  degraded: false,
  orgName: null,
  confirmedAt: 0,
  ...fields,
})

type Case = { service?: Partial<ServiceCity>; current?: Partial<CurrentCityState> }

const known = ({ service, current }: Case) => ({
  service: {
    cityId: null,
    regionId: null,
    cityName: null,
    orgName: null,
    addressId: null,
    reason: 'no_address' as const,
    ...service,
  },
  current: {
    city: city(),
    status: 'ok' as const,
    loading: false,
    dialogMode: null,
    detectedName: null,
    failReason: null,
    realCityUnauthorized: false,
    autoSuggest: true,
    ...current,
  },
})

const served = { cityId: 2, cityName: '重庆', reason: 'ok' } as const
const outside = { cityName: '绵阳市', reason: 'area_not_open' } as const
const away = { city: city({ city_id: 9, city_name: '绵阳市' }), realCityUnauthorized: true }

test.each<[string, Case, string, number | undefined]>([
  [
    'an address that is served',
    { service: { ...served, orgName: '重庆分公司' } },
    '重庆 · 重庆分公司',
    2,
  ],
  ['an address that is not', { service: outside }, '绵阳 · 暂未开通', 7],
  ['no address and no search', { current: { autoSuggest: false } }, '请添加服务地址', 1],
  ['a search', { current: { status: 'locating', city: null } }, '定位中…', undefined],
  ['a position', { current: {} }, '推荐：成都', 1],
  ['a network address', { current: { city: city({ degraded: true }) } }, '推荐：IP定位：成都市', 1],
  ['a city that is not served', { current: away }, '推荐：绵阳 · 暂未开通', 7],
  [
    'a position that is not served',
    { current: { status: 'unsupported', detectedName: '绵阳市', realCityUnauthorized: true } },
    '推荐：绵阳 · 暂未开通',
    7,
  ],
  ['nothing', { current: { status: 'failed', city: null } }, '定位不准·点此重定位', undefined],
])('%s', (_case, given, label, cityId) => {
  expect(cityLabelOf(known(given)).text).toBe(label)
  expect(homeCityOf(known(given), { id: 7 })).toBe(cityId)
})

test.each<[string, Case, string | undefined, string[]]>([
  ['all is well', {}, undefined, []],
  [
    'far from the address',
    { service: served, current: { city: city({ degraded: true }) } },
    undefined,
    ['ip', 'mismatch'],
  ],
  ['no search wanted', { service: served, current: { autoSuggest: false } }, undefined, []],
  [
    'not served',
    { current: { ...away, detectedName: '绵阳市' } },
    '该城市暂未开通服务',
    ['not-opened', 'server'],
  ],
  [
    'served elsewhere',
    { service: served, current: { ...away, detectedName: '绵阳市' } },
    undefined,
    ['mismatch'],
  ],
  [
    'nowhere served, with an address outside the areas of an opened city',
    {
      service: { ...served, reason: 'area_not_open' },
      current: { ...away, detectedName: '绵阳市' },
    },
    undefined,
    ['not-opened', 'mismatch'],
  ],
  [
    'looked for once more',
    { current: { status: 'locating', city: city({ degraded: true }) } },
    undefined,
    ['ip'],
  ],
])('notices: %s', (_case, given, notOpen, keys) => {
  expect(cityNoticesOf(known(given), notOpen).map(({ key }) => key)).toEqual(keys)
})
