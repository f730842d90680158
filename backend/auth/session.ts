import { endSession, profileOf } from '../core/auth'
import type { Area } from '../core/platform'

export const session: Area = {
  name: 'session',
  routes(api) {
    for (const path of ['/api/v1/auth/session', '/api/v1/auth/me']) {
      api.get(path, 'signed-in', ({ caller }) => ({
        role: caller.role,
        profile: profileOf(caller),
      }))
    }

    api.post('/api/v1/auth/logout', 'signed-in', ({ db, request }) => {
      endSession(db, request)
      return { ok: true }
    })
  },
}
