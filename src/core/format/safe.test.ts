import { entryIn, safeArray, safeNumber, safeObject } from './safe'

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

test('a table answers for its own codes only', () => {
  const table = { paid: '已支付' }
  const codes = ['paid', 'new', 'constructor', '', null, undefined]
  expect(codes.map((code) => entryIn(table, code))).toEqual(['已支付', ...Array(5)])
})
