import { type Scene, tap } from '../../screens/scene'

const path = '/admin/accounts'

export const scenes: Scene[] = [
  { path, note: 'grant', reads: false, dark: true, steps: tap('直接授权（城市）') },
  { path, note: 'reject', reads: false, dark: false, steps: tap('驳回') },
]
