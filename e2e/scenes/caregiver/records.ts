import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/caregiver/notifications', empty: true },
  { path: '/caregiver/behavior-score', empty: true },
  { path: '/caregiver/care-plans', empty: true },
  { path: '/caregiver/insurance', reads: false },
]
