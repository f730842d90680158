import { safeArray, safeNumber, safeObject } from './safe'

test('loose values get the shape that a screen expects', () => {
  expect([[1], null, 'ab', { length: 1 }].map((value) => safeArray(value))).toEqual([
    [1],
    [],
    [],
    [],
  ])
  expect([{ a: 1 }, null, [1], 'ab'].map((value) => safeObject(value))).toEqual([
    { a: 1 },
    {},
    {},
    {},
  ])
  expect(['12', ' 12 ', '', 'x', true, null, 0].map((value) => safeNumber(value, 5))).toEqual([
    12, 12, 0, 5, 5, 5, 0,
  ])
})
