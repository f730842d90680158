import {
  clampThumb,
  displayScale,
  isNearGap,
  pieceLeft,
  placeInWords,
  readPicture,
  settle,
} from './slider-geometry'

const size = { puzzleWidth: 50, puzzleHeight: 50, sliderWidth: 300 }
const gapAt = (x: number) => ({ outline: 'M0 0h50v50z', x, y: 55 })

test('the picture tells its height and its gap', () => {
  const hole = (attributes: string) => `<svg width="300" height="170"><path ${attributes}/></svg>`
  const fill = 'fill="rgba(0,0,0,0.38)"'
  for (const [svg, expected] of [
    [
      hole(`d="M0 0z" transform="translate(120.5 55)" ${fill}`),
      { height: 170, gap: { outline: 'M0 0z', x: 120.5, y: 55 } },
    ],
    [hole(`d="M0 0z" ${fill} transform="translate(120 55)"`), { height: 170 }],
    [hole(`d="M0 0z" transform="translate(120,55)" ${fill}`), { height: 170 }],
    ['<svg height="100%" line-height="3"><rect height="90"/></svg>', { height: 90 }],
    ['<svg viewBox="0 0 300 170"/>', { height: 160 }],
  ] as const) {
    expect(readPicture(svg)).toEqual(expected)
  }
})

test('the piece runs from 8 to the right edge while the thumb runs along its track', () => {
  for (const [offset, left] of [
    [-20, 8],
    [0, 8],
    [128, 129],
    [256, 250],
    [400, 250],
  ] as const) {
    expect(pieceLeft(size, clampThumb(size, offset))).toBe(left)
  }
  expect(pieceLeft({ ...size, sliderWidth: 40 }, 0)).toBe(8)
  expect([0, 150, 300, 500].map((width) => displayScale(size, width))).toEqual([1, 0.5, 1, 1])
})

test('a piece that is released near the gap is drawn towards it', () => {
  for (const [left, released] of [
    [102.5, 100],
    [97, 100],
    [110, 107],
    [90, 93],
    [114.9, 111.9],
    [115, 115],
    [85, 85],
  ] as const) {
    expect(settle(left, gapAt(100))).toBeCloseTo(released)
    expect(isNearGap(left, gapAt(100))).toBe(left > 85 && left < 115)
    expect(settle(left, undefined)).toBe(left)
  }
})

test('every gap has a place for the piece that its words call right, one step of a key apart', () => {
  const places = Array.from({ length: 33 }, (_, step) =>
    pieceLeft(size, clampThumb(size, step * 8)),
  )
  for (let x = 60; x <= 240; x += 0.5) {
    const words = places.map((left) => placeInWords(left, gapAt(x)))
    const right = places.filter((_, at) => words[at]?.startsWith('已对准'))
    expect(right.length).toBeGreaterThan(0)
    for (const left of right) expect(Math.abs(settle(left, gapAt(x)) - x)).toBeLessThan(3)
    expect([words[0], words.at(-1)]).toEqual(['请向右移动', '请向左移动'])
  }
  expect(placeInWords(100, undefined)).toBeUndefined()
})
