import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/mall', note: 'not built yet', reads: false },
  { path: '/nowhere', reads: false },
]

export const redirects = ['/family/home', '/me']
