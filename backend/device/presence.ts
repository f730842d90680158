import { MINUTE } from '../core/clock'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'

/** One record for each account that has been seen, under the account's id. */
interface Presence extends Row {
  seenAt: number
}

const presences = collection<Presence>('presences')

/** Longer than two beats: one may be lost. */
const PRESENT_MS = 3 * MINUTE

/** Online means a recent heartbeat. */
export const isPresent = (db: Db, id: number, now: number) =>
  (db(presences).get(id)?.seenAt ?? 0) > now - PRESENT_MS

export const forgetPresence = (db: Db, id: number) => db(presences).remove(id)

export const presence: Area = {
  name: 'presence',
  routes(api) {
    api.post('/api/v1/presence/heartbeat', ['family', 'caregiver'], ({ db, caller, now }) => {
      db(presences).put({ id: caller.id, seenAt: now })
      return { ok: true }
    })
  },
}
