import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/family-login', as: null, reads: false },
  { path: '/family-login', note: 'help', as: null, steps: tap('遇到问题') },
  { path: '/family-quick-login', as: null, reads: false },
  { path: '/forgot-password', as: null, reads: false },
  { path: '/family/bind-phone', reads: false },
  { path: '/family/change-phone', reads: false },
  { path: '/scan-login?token=old', reads: false },
  { path: '/auth-callback?error=授权已取消', as: null, reads: false },
]
