import { Answer, Refusal } from './answer'
import type { PassTime } from './api'
import { accounts, startSession } from './auth'
import type { createClock } from './clock'
import type { createFaults } from './faults'
import { hash } from './hash'
import type { Secrets } from './secrets'
import { smsOutbox } from './sms'
import { collection, type Db, type Store } from './store'

/** Where a request over HTTP comes from. Without it, it comes from this process. */
export interface Peer {
  remoteAddress?: string
  /** Breaks the connection, for the fault that loses it. */
  hangUp?: () => void
}

/** What a lever of an area works with. */
export interface Scene {
  db: Db
  now: number
}

/** A console account is also known by its login name. */
export type Login = { role: string; phone: string } | { role?: 'admin'; username: string }

/** What sample data may need besides: secrets are stored as users' own are. */
export interface SecretScene extends Scene {
  secrets: Secrets
}

/** Levers that areas bring: what they do is one transaction. */
export type AreaLevers = Record<string, (scene: SecretScene, value: never) => unknown>

type Bound<Own extends AreaLevers> = {
  [Name in keyof Own]: (value: Parameters<Own[Name]>[1]) => ReturnType<Own[Name]>
}

/**
 * The test levers. Each takes one value that JSON can carry, so that journeys pull them over HTTP.
 */
export function createLevers<Own extends AreaLevers>(
  store: Store,
  clock: ReturnType<typeof createClock>,
  faults: ReturnType<typeof createFaults>,
  refill: (scenario?: string) => void,
  own: Own,
  passTime: PassTime,
  secrets: Secrets,
) {
  const bound = Object.entries(own).map(([name, pull]) => [
    name,
    (value: never) =>
      store.transact((db) => {
        const now = clock.now()
        passTime(db, now)
        const pulled = pull({ db, now, secrets }, value)
        passTime(db, now)
        return pulled
      }),
  ])
  return {
    ...(Object.fromEntries(bound) as Bound<Own>),
    planFault: faults.plan,
    clearFaults: faults.clear,
    /** Sets the clock to a time in ms or as text, from where it goes on. */
    setClock(time: number | string) {
      const ms = new Date(time).getTime()
      if (Number.isNaN(ms)) throw new Error(`Not a time: ${time}`)
      clock.set(ms)
    },
    advanceClock: (ms: number) => clock.set(clock.now() + ms),
    /** A login of an account without its screens, in the form in which the apps save it. */
    signIn: (login: Login) =>
      store.transact((db) => {
        const account =
          'username' in login
            ? db(accounts).find({ role: 'admin', username: login.username })
            : db(accounts).find({ phone: login.phone }, (one) => one.role === login.role)
        if (!account) throw new Error(`No account ${JSON.stringify(login)}`)
        return startSession(db, account, clock.now())
      }),
    smsOutbox: () => store.transact((db) => db(smsOutbox).list()),
    records: (name: string) => store.transact((db) => db(collection(name)).list()),
    /** What a console would change: a price, the places that are left. */
    changeRecord: ({ name, id, changes }: { name: string; id: number; changes: object }) =>
      store.transact((db) => db(collection(name)).update(id, changes)),
    /** Begins anew: records, clock and faults. */
    reset(scenario?: string) {
      faults.clear()
      clock.reset()
      refill(scenario)
    },
  }
}

/**
 * Pulls the lever of a request "POST /_levers/NAME", whose body is its value as JSON. It brings the
 * key that was made at the start: neither a page in a browser here nor a proxy's guest knows it.
 */
export async function answerLever(levers: object, key: string, request: Request) {
  if (hash(request.headers.get('x-lever-key') ?? '') !== hash(key)) {
    return new Refusal(
      403,
      'LEVER_KEY',
      'The header x-lever-key is missing or wrong',
    ).answer.toResponse()
  }
  const name = new URL(request.url).pathname.slice('/_levers/'.length)
  if (request.method !== 'POST' || !Object.hasOwn(levers, name)) {
    return new Refusal(404, 'NOT_FOUND', `No lever ${name}`).answer.toResponse()
  }
  try {
    const text = await request.text()
    const pull = levers[name as keyof typeof levers] as (value?: unknown) => unknown
    return new Answer(200, pull(text ? JSON.parse(text) : undefined) ?? null).toResponse()
  } catch (error) {
    return new Refusal(400, 'LEVER_STUCK', String(error)).answer.toResponse()
  }
}
