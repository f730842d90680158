import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [{ path: '/caregiver/face-verify', as: '13800000103', reads: false }]
