import { clampTheme, DEFAULT_ADMIN_THEME, normalize, THEME_COLOR_FIELDS } from './admin-theme'
import { clampForeground, clampPrimary, contrast } from './color-math'
import { tokensOf } from './theme-css'

test.each([
  ['#2E7D5F', '#2E7D5F'],
  ['#7C3AED', '#833df9'],
  ['#FFFFFF', '#cecece'],
  ['#0000FF', '#0000ff'],
  ['#000', '#6c6c6c'],
  [' #abc ', '#abc'],
  ['green', 'green'],
])('the primary %s becomes %s', (color, clamped) => expect(clampPrimary(color)).toBe(clamped))

test.each([
  ['#FFFFFF', '#FFFFFF', '#eaeaea'],
  ['#000000', '#17191C', '#ECF1EE'],
  ['#1E2B26', '#17191C', '#5f7f73'],
  ['#1E2B26', '#E8ECEA', '#1E2B26'],
])('the text %s on %s becomes %s', (color, bg, clamped) =>
  expect(clampForeground(color, bg)).toBe(clamped),
)

test('what a stored theme lacks goes with its background', () => {
  expect(normalize({ bg: '#17191C', primary: 'url(x)', fg: 7 })).toEqual({
    ...DEFAULT_ADMIN_THEME,
    bg: '#17191C',
    fg: '#ECF1EE',
    title: '#F2F5F3',
    titleSoft: '#B8C4BD',
    border: '#3E454B',
  })
})

test.each(['#E8ECEA', '#FFFFFF', '#17191C', '#808080'])('on %s every preset can be read', (bg) => {
  const choices = THEME_COLOR_FIELDS.flatMap(({ key, presets }) =>
    presets.map((color) => ({ [key]: color })),
  )
  for (const choice of choices) {
    const tokens = tokensOf(clampTheme({ ...DEFAULT_ADMIN_THEME, ...choice, bg }))
    for (const text of [tokens.ink, tokens.muted, tokens.brand, tokens.heading]) {
      const least = Math.min(contrast(text, tokens.page), contrast(text, tokens.surface))
      expect(least).toBeGreaterThanOrEqual(4.5)
    }
  }
})
