import {
  deriveIdCardInfo,
  isValidIdCardNo,
  isValidIdCardNoStrict,
  maskIdCardNo,
} from './id-card-number'

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2026, 5, 15) })
})
afterEach(() => {
  jest.useRealTimers()
})

const born = (date: string) => `510104${date}3021`

test.each([
  // number, valid, also by its check character
  ['11010519491231002X', true, true],
  [' 11010519491231002X ', true, true],
  ['11010519491231002x', false, true],
  ['330106194803124528', true, false],
  ['5101991988010130', false, false],
  ['51019919880101302XX', false, false],
  ['5101991988010130X2', false, false],
  [born('19000229'), false, false],
  [born('20000229'), true, false],
  [born('21000229'), false, false],
  [born('18991231'), false, false],
  [born('21001231'), true, false],
  [born('21010101'), false, false],
  [born('19880001'), false, false],
  [born('19881301'), false, false],
  [born('19880100'), false, false],
  [undefined, false, false],
])('the number %p is %p, strictly %p', (number, isValid, isStrictlyValid) => {
  expect([isValidIdCardNo(number), isValidIdCardNoStrict(number)]).toEqual([
    isValid,
    isStrictlyValid,
  ])
})

test.each([
  ['330106194803124528', { birthDate: '1948-03-12', gender: '女', age: 78, regionCode: '330106' }],
  [born('19960615'), { age: 30 }],
  [born('19960616'), { age: 29 }],
  [born('20990101'), { age: 0 }],
])('%s tells who its holder is', (number, info) => {
  expect(deriveIdCardInfo(number)).toMatchObject(info)
})

test('a number that is not valid tells nothing', () => {
  expect(deriveIdCardInfo('51019919880101302x')).toBeNull()
})

test.each([
  ['330106194803124528', '330***********4528'],
  [' 330***4528 ', '330***4528'],
  ['12345678', '123*5678'],
  ['1234567', '1***7'],
  ['12', '12'],
  [null, ''],
])('%p is shown as %p', (number, shown) => {
  expect(maskIdCardNo(number)).toBe(shown)
})
