import { localTime } from '../core/clock'
import type { Login } from '../core/levers'
import { diceOf } from './dice'
import { FAMILY_STEPS } from './family-steps'
import { GOODS_STEPS, MONEY_STEPS, TAKEOVER_STEPS } from './money-steps'
import { PAGE_STEPS } from './page-steps'
import { PAYOUT_STEPS, TRANSFER_STEPS } from './payout-steps'
import { RULE_STEPS } from './rule-steps'
import { TALK_STEPS } from './talk-steps'
import { truthsOf } from './truths'
import { CAREGIVER_STEPS, CLOCK_STEPS, DESK_STEPS } from './visit-steps'
import { type Actor, createWorld, PEOPLE, Refused, type Step } from './world'

const STEPS: Record<string, Step> = {
  ...FAMILY_STEPS,
  ...CAREGIVER_STEPS,
  ...DESK_STEPS,
  ...MONEY_STEPS,
  ...TAKEOVER_STEPS,
  ...GOODS_STEPS,
  ...PAYOUT_STEPS,
  ...TRANSFER_STEPS,
  ...TALK_STEPS,
  ...RULE_STEPS,
  ...CLOCK_STEPS,
  ...PAGE_STEPS,
}

/** Each name as often as its step comes. */
const LOTS = Object.entries(STEPS).flatMap(([name, { often = 1 }]) =>
  Array.from({ length: often * 2 }, () => name),
)

interface Taken {
  /** Its number in the play. */
  at: number
  name: string
  /** What happened, in words. */
  line: string
  isRefused: boolean
}

interface Played {
  steps: Taken[]
  /** What did not hold after the last of them. */
  faults: string[]
}

interface Options {
  /** How many steps are taken. */
  length?: number
  /** Repeats these steps of a play alone, by their numbers. */
  only?: number[]
}

/**
 * Lets people and the clock do what they may, until something does not hold or enough was done. The
 * same seed gives the same play.
 */
export async function play(seed: number, { length = 100, only }: Options = {}): Promise<Played> {
  const world = await createWorld()
  const truths = truthsOf(world)
  const steps: Taken[] = []
  async function lookAround(changed: number[] | 'all') {
    const faults: string[] = []
    for (const { name, look } of truths) {
      for (const fault of await look(changed)) faults.push(`${name}: ${fault}`)
    }
    return faults
  }
  const faults = await lookAround('all')
  const tries = only ?? Array.from({ length: length * 5 }, (_, at) => at)
  for (const at of tries) {
    if (steps.length === length || faults.length > 0) break
    world.logOut()
    const dice = diceOf(seed * 100_003 + at)
    const name = dice.one(LOTS)
    const { who, to, take, pays } = STEPS[name]!
    const found = await somebodyWith(to, dice.shuffled(PEOPLE[who]), { world, dice })
    if (!found) continue
    const { actor, things } = found
    const thing = dice.one(things)
    const line = [at, localTime(world.now()).slice(5, 16), nameOf(actor), name, thing?.id].join(' ')
    const taken = { at, name, line, isRefused: false }
    steps.push(taken)
    let changed: number[] | 'all' = []
    try {
      const owners = (await pays?.(actor, thing)) ?? []
      changed = owners === 'all' ? owners : owners.flatMap((id) => id ?? [])
      await take(actor, thing)
    } catch (error) {
      if (!(error instanceof Refused)) faults.push(`${error}`)
      taken.isRefused = true
      taken.line += ` (${(error as Error).message})`
    }
    // What was refused has changed nothing.
    if (!taken.isRefused || world.crashes.length > 0) faults.push(...(await lookAround(changed)))
  }
  world.backend.close()
  return { steps, faults }
}

const nameOf = ({ login }: Actor) => ('phone' in login ? login.phone : login.username)

/** The first of some people who has something to take a step with. */
async function somebodyWith(
  to: Step['to'],
  people: Login[],
  { world, dice }: Pick<Actor, 'world' | 'dice'>,
) {
  for (const login of people) {
    const actor = { world, login, dice, ask: world.as(login) }
    const things = to ? await to(actor) : [undefined]
    if (things.length > 0) return { actor, things }
  }
}

/** A fault without what differs from play to play. */
const kindOf = (fault = '') => fault.replace(/[\d.]+/g, '')

/** Leaves out of a failed play what its fault does not need. Gives the play that is left. */
export async function shorten(seed: number, { steps, faults }: Played) {
  let left = { steps, faults }
  for (let size = Math.ceil(steps.length / 2); size >= 1; size = Math.floor(size / 2)) {
    for (let from = 0; from < left.steps.length; ) {
      const only = left.steps.map(({ at }) => at)
      only.splice(from, size)
      const shorter = await play(seed, { only })
      const isSame = shorter.faults.some((fault) => kindOf(fault) === kindOf(faults[0]))
      if (isSame) left = shorter
      else from += size
    }
  }
  return left
}

/** What somebody needs who looks into a failed play. */
export const reportOf = (seed: number, { steps, faults }: Played) =>
  [
    ...faults,
    ...steps.map(({ line }) => `  ${line}`),
    `Again: npm run chance -- ${seed} ${steps.map(({ at }) => at).join()}`,
  ].join('\n')
