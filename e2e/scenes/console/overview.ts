import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addBusyDays(undefined)

const revoke = (levers: Levers) =>
  levers.changeRecord({ name: 'regions', id: 2, changes: { isEnabled: false } })

const AUDIT = '/admin/audit/city-attribution'

export const scenes: Scene[] = [
  { path: '/admin/region-overview', stage, empty: true },
  { path: '/admin/region-overview', note: 'revoked', stage: revoke },
  { path: '/admin/region-overview/1', stage },
  { path: '/admin/cities-status', stage: revoke, empty: true },
  { path: AUDIT, stage },
  { path: AUDIT, note: 'spread', stage, steps: tap('展开订单') },
  { path: '/branch/audit/city-attribution', reads: false, dark: false },
]
