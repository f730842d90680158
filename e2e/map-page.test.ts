import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { after, before, test } from 'node:test'
import type { Browser } from 'playwright-core'
import { buildMapScripts, MAP_SCRIPTS } from '../scripts/map-scripts'
import { mapPage } from '../src/device/map/map-page'
import { plainService } from '../src/device/map/page/built.json'
import { launchBrowser } from './browser'

let browser: Browser
before(async () => {
  // The frame must share the page's process, or its requests would go past the routes of this test.
  browser = await launchBrowser(['--disable-features=IsolateSandboxedIframes'])
})
after(() => browser?.close())

test('the page has the scripts as they are written', () => {
  const isFresh = readFileSync(MAP_SCRIPTS, 'utf8') === buildMapScripts()
  assert.ok(isFresh, 'src/device/map/page has changed: run "npm run map-page"')
})

const TITLE = '王"秀英" <b>\\ & 家'
const MARKERS = [
  { id: 'me', lat: 29.56301, lng: 106.55156, title: '我的位置', subtitle: '', color: '#3478F6' },
  { id: 'elder-1', lat: 29.575, lng: 106.53, title: TITLE, subtitle: '<i>助浴', color: '#2E7D5F' },
]

/** The page in its frame, as the app holds it. */
async function openMap(mapKey: string) {
  const page = await browser.newPage({ viewport: { width: 390, height: 330 } })
  const asked: string[] = []
  await page.route(/^http/, (route) => {
    asked.push(route.request().url())
    return route.fulfill({ contentType: 'text/javascript', body: plainService })
  })
  await page.setContent('<style>* { margin: 0; border: 0 }</style>')
  await page.evaluate((html) => {
    const said: unknown[] = []
    Object.assign(window, { said })
    addEventListener('message', ({ data }) => said.push(JSON.parse(data)))
    const frame = document.createElement('iframe')
    frame.setAttribute('sandbox', 'allow-scripts')
    Object.assign(frame.style, { width: '100%', height: '330px' })
    frame.srcdoc = html
    document.body.append(frame)
  }, mapPage(mapKey))
  /** What the page says last, once that is of the given kind. */
  const heard = async (type: string) => {
    const last = await page.waitForFunction((wanted) => {
      const message = Reflect.get(window, 'said').at(-1)
      return message?.type === wanted && message
    }, type)
    return (await last.jsonValue()).payload
  }
  const command = (value: object) =>
    page.evaluate((text) => frames[0]?.postMessage(text, '*'), JSON.stringify(value))
  const map = page.frameLocator('iframe')
  return { page, map, heard, asked, command }
}

for (const [name, key, addresses] of [
  ['the plain map', '', []],
  ['the map service', 'A&"B', ['https://map.qq.com/api/gljs?v=1.exp&key=A%26%22B']],
] as const) {
  test(`${name} shows pins, a bubble and a circle`, async () => {
    const { page, map, heard, asked, command } = await openMap(key)
    assert.deepEqual(await heard('ready'), {})
    assert.deepEqual(asked, addresses)

    await command({ type: 'markers', markers: MARKERS })
    await command({ type: 'circle', circle: { lat: 29.56301, lng: 106.55156, radius: 900 } })
    await map.locator('.circles div').waitFor()
    await map.getByRole('button', { name: TITLE }).click()
    const { color: _, ...pressed } = MARKERS[1]!
    assert.deepEqual(await heard('markerPress'), pressed)
    const bubble = map.locator('.bubble')
    assert.equal(await bubble.innerText(), `${TITLE}\n<i>助浴`)

    await page.mouse.click(20, 20)
    assert.equal(await bubble.count(), 0)
    await command({ type: 'circle', circle: null })
    await command({ type: 'markers', markers: [] })
    await map.getByRole('button').first().waitFor({ state: 'detached' })
    assert.equal(await map.locator('.circles').count(), 0)

    // The user drags the map to the left: its centre moves to the east.
    await command({ type: 'center', lat: 30, lng: 120, zoom: 15 })
    await page.mouse.move(200, 150)
    await page.mouse.down()
    await page.mouse.move(100, 150, { steps: 4 })
    await page.mouse.up()
    const { lat, lng, zoom } = await heard('regionChange')
    assert.equal(zoom, 15)
    assert.ok(Math.abs(lat - 30) < 1e-6 && lng > 120.003)
    await page.close()
  })
}

test('the plain map keeps the labels of near pins apart', async () => {
  const { page, map, heard, command } = await openMap('')
  await heard('ready')
  const markers = ['我的位置', '林国栋', '陈桂芳'].map((title, at) => ({
    ...MARKERS[at % 2],
    id: title,
    title,
    lat: 29.56301,
    lng: 106.55156 + at / 1000,
  }))
  await command({ type: 'markers', markers })
  await map.getByText('陈桂芳').waitFor()
  const boxes = await Promise.all(
    markers.map(async ({ title }) => (await map.getByText(title).boundingBox())!),
  )
  for (const [at, a] of boxes.entries()) {
    for (const b of boxes.slice(at + 1)) {
      const isBeside = a.x >= b.x + b.width - 1 || b.x >= a.x + a.width - 1
      assert.ok(isBeside || Math.abs(a.y - b.y) >= a.height)
    }
  }
  await page.close()
})
