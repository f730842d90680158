import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [{ path: '/nowhere', reads: false }]

export const redirects = ['/family/home', '/me']
