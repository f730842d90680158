import { maskPhone } from './phone-number'

test.each([
  [' 13800000001 ', '138****0001'],
  ['23800000001', '23800000001'],
  ['1380000000', '1380000000'],
  [' +8613800000001', '+8613800000001'],
  [undefined, ''],
])('%p is shown as %p', (phone, shown) => {
  expect(maskPhone(phone)).toBe(shown)
})
