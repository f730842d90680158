import type { Actor, Step } from './world'

const SOME = 12

/** Opens pages at random, of whatever record: the answer may be a refusal, but no crash. */
async function openPages({ world, login, dice }: Actor) {
  const { backend, crashes } = world
  const { token } = backend.levers.signIn(login)
  const newest = Number(backend.levers.records('service_orders').at(-1)!.id)
  const pages = backend.routes().filter(({ method }) => method === 'GET')
  for (const { path } of dice.shuffled(pages).slice(0, SOME)) {
    const page = path.replace(/:\w+(\{.*?\})?/g, () => `${dice.between(1, newest)}`)
    const headers = { authorization: `Bearer ${token}` }
    const answer = await backend.fetch(new Request(`http://localhost${page}`, { headers }))
    if (answer.status >= 500) crashes.push(`GET ${page}: ${answer.status}`)
    await answer.body?.cancel()
  }
}

const openings = (who: Step['who']): Step => ({ who, often: 2, take: openPages })

export const PAGE_STEPS: Record<string, Step> = {
  'opens pages of the family’s app': openings('family'),
  'opens pages of the caregivers’ app': openings('caregiver'),
  'opens pages of the consoles': openings('staff'),
}
