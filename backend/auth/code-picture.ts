/** Digits that nobody takes for one another, each as the strokes of a pen in a box of 12 × 20. */
const DIGITS: Record<string, string> = {
  2: 'M1 5 Q2 1 6 1 Q11 1 11 6 Q11 10 1 19 L11 19',
  3: 'M1 3 Q6 -1 10 3 Q12 9 5 9 Q12 9 11 15 Q8 21 1 17',
  4: 'M8 19 L8 1 L1 13 L12 13',
  5: 'M10 1 L2 1 L2 9 Q11 6 11 13 Q10 20 1 18',
  6: 'M9 1 Q1 6 1 14 Q2 19 6 19 Q11 19 11 14 Q10 8 2 12',
  7: 'M1 1 L11 1 L5 19',
  8: 'M6 9 Q1 8 1 5 Q2 1 6 1 Q10 1 11 5 Q11 8 6 9 Q1 11 1 15 Q2 19 6 19 Q10 19 11 15 Q11 11 6 9',
  9: 'M10 8 Q8 11 5 11 Q1 10 1 6 Q2 1 6 1 Q11 1 11 7 Q10 15 4 19',
}
const INKS = ['#1d5c45', '#274d86', '#7a3b2e', '#5b3f7c']
const WIDTH = 155
const HEIGHT = 38
const LENGTH = 4

const between = (from: number, to: number) => from + Math.random() * (to - from)
const round = (value: number) => Math.round(value * 10) / 10
const randomOf = <Item>(items: readonly Item[]) => items[Math.floor(Math.random() * items.length)]!

/** A code as a picture. It is drawn by hand, so to speak: no text and no line that repeats. */
export function drawCode() {
  const code = Array.from({ length: LENGTH }, () => randomOf(Object.keys(DIGITS))).join('')
  const digits = [...code].map((digit, at) => {
    const strokes = DIGITS[digit]!.replace(
      /-?\d+/g,
      (n) => `${round(Number(n) + between(-0.6, 0.6))}`,
    )
    const place = `translate(${round(14 + at * 34 + between(-4, 4))} ${round(3.5 + between(-1.5, 1.5))})`
    return (
      `<path d="${strokes}" transform="${place} rotate(${round(between(-10, 10))}) scale(1.55)" ` +
      `stroke="${randomOf(INKS)}" stroke-width="2.4"/>`
    )
  })
  const scratches = Array.from({ length: 3 }, () => {
    const [from, bend, to] = [between(2, 36), between(-10, 48), between(2, 36)].map(round)
    return `<path d="M0 ${from}Q77 ${bend} ${WIDTH} ${to}" stroke="${randomOf(INKS)}" stroke-opacity="0.3"/>`
  })
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" ` +
    `viewBox="0 0 ${WIDTH} ${HEIGHT}"><rect width="${WIDTH}" height="${HEIGHT}" fill="#f1f6f3"/>` +
    `<g fill="none" stroke-linecap="round" stroke-linejoin="round">` +
    `${scratches.join('')}${digits.join('')}</g></svg>`
  return { code, svg }
}
