import { readable } from './readable'

test.each([
  ['a pair that reads well stays', ['#767676', '#FFFFFF'], ['#767676', '#FFFFFF']],
  ['a text just too pale is darkened', ['#777777', '#FFFFFF'], ['#727272', '#FFFFFF']],
  ['under white text the ground is', ['#FFFFFF', '#777777'], ['#FFFFFF', '#727272']],
  ['black is the end', ['#222222', '#333333'], ['#000000', '#333333']],
  ['what shines through is left alone', ['#777777', '#DC262620'], ['#777777', '#DC262620']],
] as const)('%s', (_, [color, bg], expected) => {
  expect(Object.values(readable({ color, bg }))).toEqual(expected)
})
