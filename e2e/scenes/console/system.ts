import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [{ path: '/admin/config' }, { path: '/admin/search' }]
