import { play, reportOf } from './play'

// Enough to notice a common fault: `npm run chance` looks for the others.
test.each([1, 2, 3])(
  'whatever people do by chance, what must hold holds: seed %d',
  async (seed) => {
    const played = await play(seed, { length: 70 })
    const isWrong = played.faults.length > 0
    if (isWrong)
      throw new Error(`${reportOf(seed, played)}\nIn fewer steps: npm run chance -- ${seed}`)
  },
)
