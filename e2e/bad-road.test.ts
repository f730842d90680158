// The longest file of journeys: its name keeps it among the first that are started.
import { journey } from './journey'
import { expiring, losing, OUTAGE_MS, reloading, twice } from './road/hardships'
import { walkTheRoad } from './road/road'
import { STEPS } from './road/steps'

const HOUR = 3_600_000

for (const lost of ['request', 'answer'] as const) {
  const timeout = 240_000 + STEPS.length * OUTAGE_MS
  journey(
    `the main road, with the ${lost} of each step lost`,
    async (walk) => {
      walk.expectFault(/ERR_/)
      await walkTheRoad(walk, losing(lost))
    },
    timeout,
  )
}

journey('the main road, reloaded at each step, on a clock an hour behind', (walk) =>
  walkTheRoad(walk, reloading, (page) => page.clock.setSystemTime(Date.now() - HOUR)),
)

journey('the main road, with each step taken in two tabs at once', (walk) =>
  walkTheRoad(walk, twice),
)

journey('the main road, with logins that expire, on a clock an hour ahead', async (walk) => {
  walk.expectFault(/401/)
  await walkTheRoad(walk, expiring, (page) => page.clock.setSystemTime(Date.now() + HOUR))
})
