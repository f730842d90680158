import { cardDoubt } from './bank-card'

test.each([
  ['6222020200112230', true],
  ['6222 0202 0011 2230', true],
  ['', true],
  ['6222020200112233', false],
  ['6222020200121230', false],
  ['622202020011223', false],
  ['62220202O0112230', false],
])('%j looks right: %s', (typed, isRight) => {
  expect(cardDoubt(typed) === undefined).toBe(isRight)
})
