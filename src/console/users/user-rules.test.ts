import { cardFacts } from '@/console/kit'
import { NO_FILTERS, usersThatFit } from './list/user-filters'
import { formatDevice, shortenIp } from './location/device-texts'
import {
  formatLatLng,
  formatLocationFull,
  formatLocSource,
  locationRelation,
  NOT_COLLECTED,
} from './location/location-texts'
import type { AdminFamilyUserRecord } from './user-types'

test.each([
  ['(Linux; Android 13; SM-S9180 Build/TP1A; wv)', 'Samsung · SM-S9180 · Android 13 · WebView'],
  ['(Android 10; K) Chrome/120 MicroMessenger/8', 'Android · K · Android 10 · 微信小程序'],
  ['(Android 4.4.2; X1 Build/K) OPPO OnePlus Chrome/30', 'OnePlus · Android 4.4 · Chrome'],
  ['(iPhone; OS 17_4_1) Version/17.4 Mobile/15E Safari/604', 'Apple · iPhone · iOS 17.4 · WebView'],
  ['(iPad; like iPhone) Safari/604', 'Apple · iPad · iOS · Safari'],
  ['(Windows NT 10.0) Chrome/120 Safari/537', '未知设备（点击查看原始 UA）'],
  ['', '未知设备'],
])('the device of %s', (userAgent, text) => expect(formatDevice(userAgent)).toBe(text))

test.each([
  ['2408:8456:3c10:1a2b:0:0:0:1', '2408:8456:…:1'],
  ['fe80::1', 'fe80::1'],
  [' ::ffff:1:2:3:4 ', '::ffff:1:2:3:4'],
  [null, '-'],
])('the address %s is shown as %s', (ip, text) => expect(shortenIp(ip)).toBe(text))

test('a place is told without its doubled names, and what is missing says why', () => {
  const area = { province: '广东省', city: '深圳市', district: '南山区', township: '粤海街道' }
  expect([
    formatLocationFull({ ...area, detail: '广东省深圳市南山区粤海街道科技园' }),
    formatLocationFull({ province: '北京市', city: '北京市', township: '北京市' }),
    formatLocationFull(null),
  ]).toEqual(['广东省·深圳市·南山区·粤海街道·粤海街道科技园', '北京市', NOT_COLLECTED])
  const points = [{ lat: 39.9 }, { lng: 0 }, { lat: '39.9' as never }, { location_visible: false }]
  expect(points.map(formatLatLng)).toEqual(['39.9000, -', '-, 0.0000', NOT_COLLECTED, '仅授权可见'])
  expect(['gsm', 'constructor', ''].map((source) => formatLocSource({ source }))).toEqual([
    '基站定位',
    'constructor',
    NOT_COLLECTED,
  ])
  expect([
    locationRelation(' 成都市', '成都市 '),
    locationRelation('成都市', '重庆市', 'register'),
    locationRelation(null, '重庆市'),
  ]).toEqual(['本地', '异地注册 · 正常', '—'])
})

test('a card tells where each of its fields comes from, also an empty one', () => {
  const ocr_fields = { birthDate: 'computed', gender: 'ocr' } as const
  const facts = cardFacts({ birth_date: '1985-03-12', valid_from: '2020-01-01', ocr_fields })
  expect(facts.map(({ value }) => value)).toEqual([
    '1985-03-12（由证件号自动计算）',
    '-（自动识别）',
    '-',
    '-',
    '2020-01-01~长期',
  ])
})

const USERS = [
  { id: 1, nickname: 'lynn', phone: '13600002907', city_id: 0, account_status: 'active' },
  { id: 2, phone_masked: '136****2907', city: '绵阳市', account_status: 'banned' },
] as AdminFamilyUserRecord[]

test.each([
  [{ search: '  ' }, [1, 2]],
  [{ search: 'LYNN' }, [1]],
  [{ search: '2907' }, [1]],
  [{ status: 'banned' }, [2]],
  [{ attribution: 'assigned' }, [1]],
  [{ attribution: 'unassigned' }, [2]],
  [{ search: '136-0000 2907' }, [1]],
])('the filter %j leaves %j', (filters, ids) =>
  expect(usersThatFit(USERS, { ...NO_FILTERS, ...filters }).map(({ id }) => id)).toEqual(ids),
)

test('a whole phone number finds the family whose number is masked', () => {
  const users = [{ phone: '136****2901' }, { phone: '136****2902' }, {}] as AdminFamilyUserRecord[]
  expect(usersThatFit(users, { ...NO_FILTERS, search: '13612342901' })).toEqual([users[0]])
})
