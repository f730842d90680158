import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { colors } from './theme'

test('the colour values agree with the tokens of global.css', () => {
  const css = readFileSync(join(__dirname, '../../global.css'), 'utf8')
  const tokens = [...css.matchAll(/--color-([a-z-]+): (#[0-9a-f]{6});/g)].map((m) => [m[1], m[2]])
  expect(Object.fromEntries(tokens)).toEqual(colors)
})
