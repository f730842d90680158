import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/family/verify', empty: true },
  { path: '/liveness', reads: false, steps: tap('开始活体核身') },
]
