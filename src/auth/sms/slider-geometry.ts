/** All lengths are in picture units, in which the backend draws the puzzle. */
export type PuzzleSize = { puzzleWidth: number; puzzleHeight: number; sliderWidth: number }

export type Gap = { outline: string; x: number; y: number }

export const THUMB = 44
/** Where the piece rests before it is moved. */
const REST = 8
/** How much closer to the gap the piece goes by itself. */
const PULL = 3
const NEAR = 15
/** How far off a settled piece may lie and still count as in place: less than one key's step. */
const IN_PLACE = 2

const GAP =
  /<path d="([^"]*)" transform="translate\(([\d.]+) ([\d.]+)\)" fill="rgba\(0,0,0,0\.38\)"/

/** What the picture's source says of itself. */
export function readPicture(svg: string): { height: number; gap?: Gap } {
  const height = Number(/\sheight="(\d+)"/.exec(svg)?.[1] ?? 160)
  const [, outline, x, y] = GAP.exec(svg) ?? []
  return outline === undefined
    ? { height }
    : { height, gap: { outline, x: Number(x), y: Number(y) } }
}

/** The field is drawn smaller on a narrow screen, never larger. */
export const displayScale = ({ sliderWidth }: PuzzleSize, width: number) =>
  width > 0 && width < sliderWidth ? width / sliderWidth : 1

export const clampThumb = ({ sliderWidth }: PuzzleSize, offset: number) =>
  Math.min(Math.max(offset, 0), Math.max(sliderWidth - THUMB, 0))

/** The piece's left edge while the thumb is so far from the track's start. */
export function pieceLeft({ sliderWidth, puzzleWidth }: PuzzleSize, thumb: number) {
  const travel = Math.max(sliderWidth - THUMB, 0)
  const room = Math.max(sliderWidth - puzzleWidth - REST, 0)
  return travel === 0 ? REST : REST + (thumb * room) / travel
}

export const isNearGap = (left: number, gap: Gap | undefined): gap is Gap =>
  gap !== undefined && Math.abs(left - gap.x) < NEAR

/** Where a released piece comes to lie: a hand that is nearly right is helped. */
export function settle(left: number, gap: Gap | undefined) {
  if (!isNearGap(left, gap)) return left
  const off = left - gap.x
  return Math.abs(off) <= PULL ? gap.x : left - Math.sign(off) * PULL
}

/**
 * Tells a piece's place as the light of the gap tells it to the eye: by this, who cannot see the
 * picture solves it as well.
 */
export function placeInWords(left: number, gap: Gap | undefined) {
  if (!gap) return undefined
  const off = settle(left, gap) - gap.x
  if (Math.abs(off) <= IN_PLACE) return '已对准，双击或按回车键确认'
  return off < 0 ? '请向右移动' : '请向左移动'
}
