import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/family/settings', empty: true },
  // What it cannot read, it takes from the login.
  { path: '/family/security', reads: false, empty: true },
]
