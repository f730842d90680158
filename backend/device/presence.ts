import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

/** One record for each account that has been seen, under the account's id. */
interface Presence extends Row {
  seenAt: number
}

const presences = collection<Presence>('presences')

export const presence: Area = {
  name: 'presence',
  routes(api) {
    api.post('/api/v1/presence/heartbeat', ['family', 'caregiver'], ({ db, caller, now }) => {
      db(presences).put({ id: caller.id, seenAt: now })
      return { ok: true }
    })
  },
}
