/** In picture units. The piece is shown centred in height, so the gap is there too. */
const WIDTH = 300
const HEIGHT = 160
const PIECE = 50
const GAP_Y = (HEIGHT - PIECE) / 2
/** Far enough from the start that a touch alone never solves the puzzle. */
const GAP_X = { from: 90, to: 240 }

/** A jigsaw piece with a knob at its top and one at its right. */
const OUTLINE = 'M2 12h12a7 7 0 1 1 11 0h13v13a7 7 0 1 1 0 11v12H2z'

const MOODS = [
  { sky: ['#bfe3f5', '#f4fbf4'], sun: '#fff3c4', hills: ['#a9d5c3', '#6fb597', '#3f8f6d'] },
  { sky: ['#f9d9c0', '#fdf4e3'], sun: '#fff8e1', hills: ['#d9b8a6', '#a98f86', '#6f7f72'] },
  { sky: ['#cfd9f2', '#f7eef6'], sun: '#fdf6ff', hills: ['#aebbdc', '#7f93bb', '#55708f'] },
  { sky: ['#d5ecd9', '#fbfae6'], sun: '#fff6b8', hills: ['#bcd99a', '#8dbb6a', '#5a9150'] },
]
/** What a landscape of each mood is called. */
export const SCENE_NAMES = ['晴日山野', '黄昏村落', '清晨远山', '春日田园']
const ROOFS = ['#c8614c', '#d98a3d', '#4f77a8', '#8a5a83']

const between = (from: number, to: number) => Math.round(from + Math.random() * (to - from))
const randomOf = <Item>(items: readonly Item[]) => items[between(0, items.length - 1)]!

export const framed = (drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" ` +
  `viewBox="0 0 ${WIDTH} ${HEIGHT}">${drawing}</svg>`

/** The puzzle as the apps read it, and the place of its gap. */
export function drawSliderPuzzle(scene = drawLandscape()) {
  const gapX = between(GAP_X.from, GAP_X.to)
  const cut = `transform="translate(${gapX} ${GAP_Y})"`
  const background = framed(
    scene +
      // The apps find the gap by this element: its attributes stay as they are and in this order.
      `<path d="${OUTLINE}" ${cut} fill="rgba(0,0,0,0.38)"/>` +
      `<path d="${OUTLINE}" ${cut} fill="none" stroke="#fff" stroke-width="1.5"/>`,
  )
  const puzzle =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${PIECE}" height="${PIECE}" ` +
    `viewBox="0 0 ${PIECE} ${PIECE}"><defs><clipPath id="piece"><path d="${OUTLINE}"/></clipPath>` +
    `</defs><g clip-path="url(#piece)"><g transform="translate(${-gapX} ${-GAP_Y})">${scene}</g></g>` +
    `<path d="${OUTLINE}" fill="none" stroke="#1e2b26" stroke-opacity="0.45" stroke-width="3.5"/>` +
    `<path d="${OUTLINE}" fill="none" stroke="#fff" stroke-width="1.8"/></svg>`
  return {
    gapX,
    shown: { background, puzzle, puzzleWidth: PIECE, puzzleHeight: PIECE, sliderWidth: WIDTH },
  }
}

/** Hills under a quiet sky, with a few trees and a house: no two are alike. */
export function drawLandscape(name = randomOf(SCENE_NAMES)) {
  const { sky, sun, hills } = MOODS[SCENE_NAMES.indexOf(name)]!
  const far = hill(62, 88)
  const middle = hill(84, 108)
  const near = hill(112, 132)
  const sunAt = `cx="${between(30, 270)}" cy="${between(22, 46)}"`
  return [
    `<defs><linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">`,
    `<stop offset="0" stop-color="${sky[0]}"/><stop offset="1" stop-color="${sky[1]}"/>`,
    `</linearGradient></defs><rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>`,
    `<circle ${sunAt} r="26" fill="${sun}" fill-opacity="0.5"/>`,
    `<circle ${sunAt} r="17" fill="${sun}"/>`,
    cloud(between(20, 110), between(20, 50)),
    cloud(between(160, 250), between(20, 50)),
    `<path d="${far.path}" fill="${hills[0]}"/><path d="${middle.path}" fill="${hills[1]}"/>`,
    ...middle.tops.map(([x, y]) => tree(x + between(-8, 8), y + 6, hills[2]!, between(7, 11))),
    `<path d="${near.path}" fill="${hills[2]}"/>`,
    house(between(40, 250), between(104, 116)),
  ].join('')
}

/** A wavy line from edge to edge, filled down to the ground. */
function hill(highest: number, lowest: number) {
  const step = WIDTH / 5
  const tops = Array.from({ length: 6 }, (_, at) => [at * step, between(highest, lowest)] as const)
  const waves = tops.slice(1).map(([x, y], at) => {
    const from = tops[at]!
    return `C${from[0] + step / 2} ${from[1]} ${x - step / 2} ${y} ${x} ${y}`
  })
  return { tops, path: `M0 ${HEIGHT}V${tops[0]![1]}${waves.join('')}V${HEIGHT}z` }
}

const cloud = (x: number, y: number) =>
  `<g fill="#fff" fill-opacity="0.75"><circle cx="${x}" cy="${y}" r="8"/>` +
  `<circle cx="${x + 11}" cy="${y - 4}" r="11"/><circle cx="${x + 24}" cy="${y}" r="8"/>` +
  `<rect x="${x - 2}" y="${y}" width="28" height="8" rx="4"/></g>`

const tree = (x: number, y: number, color: string, size: number) =>
  `<rect x="${x - 1}" y="${y - size}" width="2.5" height="${size + 8}" fill="#7a5c45"/>` +
  `<circle cx="${x}" cy="${y - size * 1.6}" r="${size}" fill="${color}"/>`

const house = (x: number, y: number) =>
  `<g transform="translate(${x} ${y})"><rect width="26" height="19" fill="#fdf8ee"/>` +
  `<path d="M-4 1L13-13L30 1z" fill="${randomOf(ROOFS)}"/>` +
  `<rect x="5" y="6" width="6" height="6" fill="#f2c14e"/>` +
  `<rect x="16" y="6" width="6" height="13" fill="#8a6a50"/></g>`
