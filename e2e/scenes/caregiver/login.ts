import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/caregiver-login', as: null, reads: false },
  { path: '/caregiver-quick-login', as: null, reads: false },
  { path: '/caregiver/agreements' },
  { path: '/caregiver/bind-phone', reads: false },
  { path: '/caregiver/change-phone', reads: false },
]
