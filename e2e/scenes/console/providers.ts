import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/admin/location-settings' },
  {
    path: '/admin/location-settings',
    note: 'probe',
    stage: (levers) => levers.failConnection({ service: 'places', status: 'quota_exhausted' }),
    steps: tap('测试连通性'),
  },
  { path: '/admin/ocr-settings' },
]
