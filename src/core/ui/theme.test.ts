import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { readable } from './readable'
import { colors } from './theme'

test('the colour values agree with the tokens of global.css', () => {
  const css = readFileSync(join(__dirname, '../../global.css'), 'utf8')
  const tokens = [...css.matchAll(/--color-([a-z-]+): (#[0-9a-f]{6});/g)].map((m) => [m[1], m[2]])
  expect(Object.fromEntries(tokens)).toEqual(colors)
})

test('every tone can be read on its soft ground, and white on every tone', () => {
  const values: Record<string, string> = colors
  const pairs = Object.entries(colors).flatMap(([name, color]) => {
    const bg = values[`${name}-soft`]
    return bg
      ? [
          { color, bg },
          { color: colors.surface, bg: color },
        ]
      : []
  })
  expect(pairs.map(readable)).toEqual(pairs)
})
