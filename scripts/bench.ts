import { mkdirSync, writeFileSync } from 'node:fs'
import { createBackend } from '@backend/backend'
import { addSampleData } from '@backend/sample-data'
import { launchBrowser } from '../e2e/browser'
import { measureBackend } from './bench-backend'
import { measureConsole } from './bench-console'
import { measureFamily } from './bench-family'
import { type Figure, RUNS } from './bench-steps'
import { buildWeb } from './build'
import { main, Stop } from './command'
import { serveSite } from './serving'

const PARTS = {
  family: {
    title: `Family app: processor slowed 4 times, 1.6 Mbit/s and 150 ms. Median of ${RUNS}`,
    measure: () => inBrowser('family'),
  },
  console: {
    title: `Console on the sample data: processor as it is, 10 Mbit/s and 40 ms. Median of ${RUNS}`,
    measure: () => inBrowser('consoles'),
  },
  backend: { title: 'Stand-in backend, without a line. Medians', measure: measureBackend },
}

async function inBrowser(front: 'family' | 'consoles') {
  await buildWeb(console.log, [front, 'empty'])
  const backend = createBackend({ levers: true })
  const { levers } = backend
  if (front === 'consoles') addSampleData(levers)
  const app = await serveSite(backend, front)
  const empty = await serveSite(backend, 'empty')
  const urls = { app: app.url, empty: empty.url }
  const browser = await launchBrowser()
  const figures = await (front === 'family'
    ? measureFamily(browser, urls, levers.signIn({ role: 'family', phone: '13800000001' }))
    : measureConsole(browser, urls, levers.signIn({ username: 'hq' })))
  await browser.close()
  app.close()
  empty.close()
  backend.close()
  return figures
}

const isMissed = ({ value, times = value, below }: Figure) =>
  below !== undefined && !(times < below)

function line(figure: Figure) {
  const { name, value, times, below } = figure
  const amount = value.toFixed(/[KM]B/.test(name) || (value < 10 && value % 1) ? 1 : 0)
  const ratio = times === undefined ? '' : `${times.toFixed(2)} ×`
  const verdict = `below ${String(below).padStart(4)}  ${isMissed(figure) ? 'MISSED' : 'met'}`
  return `  ${name.padEnd(44)}${amount.padStart(7)} ${ratio.padStart(8)}   ${below ? verdict : ''}`.trimEnd()
}

main(async () => {
  const wanted = process.argv.slice(3)
  if (wanted.some((name) => !Object.hasOwn(PARTS, name))) {
    throw new Stop(`The parts are: ${Object.keys(PARTS).join(', ')}.`)
  }
  const results: Record<string, Figure[]> = {}
  for (const [name, { title, measure }] of Object.entries(PARTS)) {
    if (wanted.length > 0 && !wanted.includes(name)) continue
    console.log(`\n${title}:`)
    const figures = await measure()
    console.log(figures.map(line).join('\n'))
    results[name] = figures
  }

  mkdirSync('dist', { recursive: true })
  writeFileSync('dist/bench.json', `${JSON.stringify(results, null, 2)}\n`)
  const missed = Object.values(results).flat().filter(isMissed).length
  if (missed > 0) throw new Stop(`\nTargets missed: ${missed}. They count on a quiet machine only.`)
  console.log('\nEvery target is met.')
})
