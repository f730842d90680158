import type { Area } from '../core/platform'

export const calls: Area = {
  name: 'calls',
  routes(api) {
    // Nobody can start a call yet.
    api.get('/api/v1/call/pending', 'caregiver', () => ({ sessions: [] }))
  },
}
