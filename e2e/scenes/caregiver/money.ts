import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/earnings', empty: true },
  { path: '/earnings', note: 'withdrawing', steps: tap('申请提现') },
]
