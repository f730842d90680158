import { emptyGrant, GRANT_TYPES, grantObstacle, regionStatus } from './grant-form'

const place = (provinceName: string, cityName: string) => ({
  provinceCode: '1',
  provinceName,
  cityCode: cityName && '2',
  cityName,
  districtCode: '',
  districtName: '',
})

const SOUND = {
  ...emptyGrant(GRANT_TYPES[0]),
  region: place('四川省', '绵阳市'),
  username: ' mian_1 ',
  password: 'secret',
  name: '文',
  phone: '13900001111',
  code: '123456',
  companyName: '安心',
  licenseNo: '1',
  legalPersonName: '文',
  legalPersonIdCard: '51079919800101001x',
}

test.each([
  [{}, true],
  [{ region: place('香港特别行政区', '') }, false],
  [{ username: 'a-b-c' }, false],
  [{ password: 'short' }, false],
  [{ name: ' ' }, false],
  [{ code: '12345' }, false],
  [{ legalPersonIdCard: '51079919800101001' }, false],
])('a grant with %j can be sent: %s', (changes, isSound) => {
  expect(grantObstacle({ ...SOUND, ...changes }) === undefined).toBe(isSound)
})

test.each(['市辖区', '县'])('a municipality is named alone, without its %s', (placeholder) => {
  expect(regionStatus(place('重庆市', placeholder))).toBe('已选满：重庆市')
})
