import { resolve } from 'node:path'

jest.mock('metro-transform-worker', () => ({
  transform: (_config: object, _root: string, _path: string, data: Buffer) => ({
    output: [{ data: { code: String(data) } }],
  }),
}))

/** What the bundler makes of the style sheet: CSS for browsers, a script for phones. */
async function stylesFor(platform: 'web' | 'ios'): Promise<string> {
  const { transform } = require(resolve('node_modules/uniwind/dist/metro/transformer.cjs'))
  const config = { uniwind: { cssEntryFile: './src/global.css' } }
  const result = await transform(config, process.cwd(), 'src/global.css', '', { platform })
  return result.output[0].data.code
}

/** All that a phone's views know of styles. */
const { default: attributes } = jest.requireActual(
  'react-native/Libraries/Components/View/ReactNativeStyleAttributes',
)

type Sheet = Record<string, { entries: [property: string, value: unknown][] }[]>

function readSheet(script: string): Sheet {
  let sheet: Sheet = {}
  const Uniwind = {
    __reinit(make: (runtime: object) => { stylesheet: Sheet }) {
      sheet = make({}).stylesheet
    },
  }
  new Function('require', script)(() => ({ Uniwind }))
  return sheet
}

const FOR_BROWSERS = /(^|:)(web|hover|focus-visible):/
/** Words of the code that happen to name a class as well. */
const WORDS = ['!visible', 'invisible', 'resize', 'visible']
/** What other classes or the library itself put together. */
const PART = /^(--.+|translate[XY]|transitionProperty)$/

test('each style class has an effect on phones', async () => {
  const classes = [
    ...(await stylesFor('web')).matchAll(/(?<=^|[\s(,])\.(?!\d)((?:\\.|[\w-])+)/gm),
  ].map(([, name]) => name!.replace(/\\(.)/g, '$1'))
  const sheet = readSheet(await stylesFor('ios'))
  const hasEffect = (name: string) =>
    sheet[name]?.some(({ entries }) =>
      entries.some(([property]) => property in attributes || PART.test(property)),
    )
  const lost = classes.filter(
    (name) => !FOR_BROWSERS.test(name) && !WORDS.includes(name) && !hasEffect(name),
  )
  expect(classes.length).toBeGreaterThan(500)
  expect([...new Set(lost)]).toEqual([])
})
