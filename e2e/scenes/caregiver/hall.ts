import { type Levers, online, play, type Scene, tap } from '../../screens/scene'

/** She looks after an activity. */
function host(levers: Levers) {
  online(levers)
  const [visit] = levers.records('service_orders').filter((one) => 'caregiver_id' in one)
  const { caregiver_id: hostId } = visit as { caregiver_id?: number }
  levers.changeRecord({ name: 'activity_sessions', id: 1, changes: { hostId } })
}

export const scenes: Scene[] = [
  { path: '/hall', empty: true, stage: online, readme: 'hall' },
  { path: '/hall', note: 'offline' },
  { path: '/hall', note: 'hosting', stage: host },
  { path: '/hall', note: 'in service', stage: play('arrive', 'start') },
  { path: '/hall', note: 'rejecting', steps: tap('拒单') },
  { path: '/hall', note: 'guest', as: null },
  { path: '/hall', note: 'not verified', as: '13800000102' },
  { path: '/caregiver/grab-hall', empty: true, stage: online },
  {
    path: '/dispatch',
    empty: true,
    stage: (levers) => {
      online(levers)
      levers.playOrder({ id: 5, move: 'assign' })
    },
  },
  { path: '/appointments', empty: true, stage: online },
  { path: '/caregiver/map', stage: online },
  { path: '/caregiver/listen-rules' },
]

export const redirects = ['/caregiver-app', '/caregiver/home']
