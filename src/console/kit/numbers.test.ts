import { parseNumber } from './numbers'

test.each([
  [' 2.5 ', 2.5],
  ['２。５', 2.5],
  ['-5', -5],
  ['88.80', 88.8],
  ['￥1,200.50 ', 1200.5],
  ['-¥ 1，200，000', -1200000],
  ['1,2', Number.NaN],
  ['¥', Number.NaN],
  ['  ', null],
  ['12o', Number.NaN],
  ['1e3', Number.NaN],
  ['0x10', Number.NaN],
  ['Infinity', Number.NaN],
  ['9'.repeat(400), Number.NaN],
])('what is typed is a number, nothing, or no number (%#)', (text, number) => {
  expect(parseNumber(text)).toBe(number)
})
