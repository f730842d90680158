// Plays by chance on the stand-in backend. `npm run chance` plays 30 new seeds, `npm run chance -- 1-200`
// these, and `npm run chance -- 17 3,8,21` repeats the steps of a failed one.
import { play, reportOf, shorten } from '@backend/chance/play'
import { main, Stop } from './command'

const NEW = 30

function seedsOf(text?: string) {
  const first = Math.floor(Math.random() * 1e6)
  const [from = Number.NaN, to = from] = text?.split('-').map(Number) ?? [first, first + NEW - 1]
  if (!(from <= to)) throw new Stop(`No seeds "${text}": write 17 or 1-200.`)
  return Array.from({ length: to - from + 1 }, (_, at) => from + at)
}

main(async () => {
  const [seeds, numbers] = process.argv.slice(3)
  const only = numbers?.split(',').map(Number)
  const taken: Record<string, number> = {}
  let failed = 0
  for (const seed of seedsOf(seeds)) {
    const played = await play(seed, { only })
    for (const { name, isRefused } of played.steps) {
      taken[name] = (taken[name] ?? 0) + (isRefused ? 0 : 1)
    }
    if (played.faults.length === 0) {
      console.log(`✓ ${seed}: ${played.steps.length} steps`)
      continue
    }
    failed += 1
    console.log(`✗ ${seed}: ${played.steps.length} steps, looking for the fewest …`)
    console.log(reportOf(seed, only ? played : await shorten(seed, played)))
  }
  const refused = Object.keys(taken).filter((name) => taken[name] === 0)
  if (refused.length > 0) console.log(`Always refused: ${refused.join(', ')}`)
  if (failed > 0) throw new Stop(`${failed} plays failed.`)
})
