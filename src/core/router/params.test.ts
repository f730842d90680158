import { asFlag, asId, asIds, asNumber, asPath, asText } from './params'

test.each<[(value: unknown) => unknown, unknown[], unknown[]]>([
  [asText, ['a', 5, {}, ['a'], null], ['a', '5']],
  [asNumber, ['1.5', 0, '', ' ', 'Infinity', '12o', true], [1.5, 0]],
  [asId, ['12', 12, '0', '-1', '1e3', '1/pay', 1.5, [1]], [12, 12]],
  [
    asPath,
    ['/hall?a=1', '//evil.test', '/\\evil.test', '/\t/evil.test', 'https://a'],
    ['/hall?a=1'],
  ],
])('%p lets only its type through', (check, values, taken) => {
  expect(values.map(check)).toEqual(values.map((_, at) => taken[at]))
})

test('lists and flags come as values or as the texts of a link', () => {
  expect([[1, '2', {}], '3, 4,x', 5, {}].map(asIds)).toEqual([[1, 2], [3, 4], [5], []])
  expect([true, '1', '0', {}].map(asFlag)).toEqual([true, true, false, false])
})
