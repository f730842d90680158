import { MINUTE } from '../core/clock'
import type { Scene } from '../core/levers'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'

/** One record for each account that has been seen, under the account's id. */
export interface Presence extends Row {
  /** The first of the heartbeats that have come without a break. */
  since: number
  seenAt: number
}

const presences = collection<Presence>('presences')

/** Longer than two beats: one may be lost. */
const PRESENT_MS = 3 * MINUTE

const isRecent = ({ seenAt }: Presence, now: number) => seenAt > now - PRESENT_MS

/** The presence of an account that is online: its last heartbeat is recent. */
export function presenceOf(db: Db, id: number, now: number) {
  const presence = db(presences).get(id)
  return presence && isRecent(presence, now) ? presence : undefined
}

export const isPresent = (db: Db, id: number, now: number) => !!presenceOf(db, id, now)

/** When an account was last seen, in ms; 0 when it never was. */
export const lastSeenAt = (db: Db, id: number) => db(presences).get(id)?.seenAt ?? 0

export const whoIsPresent = (db: Db, now: number) =>
  db(presences).list((presence) => isRecent(presence, now))

/** Notes a heartbeat of an account. As a lever, it plays the open app. */
export const playHeartbeat = ({ db, now }: Scene, { id }: Row) =>
  db(presences).put({ id, seenAt: now, since: presenceOf(db, id, now)?.since ?? now })

export const forgetPresence = (db: Db, id: number) => db(presences).remove(id)

export const presence: Area = {
  name: 'presence',
  routes(api) {
    api.post('/api/v1/presence/heartbeat', ['family', 'caregiver'], ({ db, caller, now }) => {
      playHeartbeat({ db, now }, caller)
      return { ok: true }
    })
  },
}
