import { csvAnswer } from './csv'

test('an amount stays a number that can be summed, and what was typed is no formula', async () => {
  const rows = [
    ['-39.00', -39, '-1+cmd', '-1-2'],
    ['=1', '+861', '@a', '-'],
  ]
  const lines = (await csvAnswer(rows).toResponse().text()).split('\r\n')
  expect(lines).toEqual([`-39.00,-39,"'-1+cmd","'-1-2"`, `"'=1","'+861","'@a","'-"`])
})
