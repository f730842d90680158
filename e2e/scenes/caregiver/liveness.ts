import { PEOPLE, type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  // A check that goes ahead never comes to rest: it counts down and records.
  { path: '/caregiver/face-verify', as: '13800000102' },
  { path: '/caregiver/liveness-recheck' },
  {
    path: '/caregiver/liveness-recheck',
    note: 'due',
    stage: (levers) =>
      levers.setCaregiver({ phone: PEOPLE.caregiver.usual, ordersSinceRecheck: 5 }),
    steps: tap('开始活体认证'),
  },
  { path: '/face-fail', reads: false },
]
