import { type Levers, type Scene, tap } from '../../screens/scene'

const career = { as: '13800000103', stage: (levers: Levers) => levers.addCareer(undefined) }

export const scenes: Scene[] = [
  { path: '/caregiver/profile' },
  { path: '/caregiver/profile', note: 'unverified', as: '13800000102' },
  { path: '/caregiver/profile', note: 'guest', as: null },
  { path: '/caregiver/orders', empty: true },
  { path: '/caregiver/orders?status=done', note: 'completed', ...career },
  {
    path: '/caregiver/schedule',
    steps: (page) => page.getByRole('checkbox').nth(1).click(),
    reads: false,
    note: 'ticked',
  },
  { path: '/caregiver/schedule', reads: true },
  { path: '/caregiver/wallet', reads: false },
  { path: '/caregiver/work', reads: false },
  { path: '/caregiver/service-support', reads: false },
  { path: '/caregiver/payout', empty: true },
  { path: '/caregiver/payout', note: 'withdrawing', steps: tap('申请提现') },
  { path: '/caregiver/payout', note: 'binding', steps: tap('绑定账户') },
  { path: '/caregiver/review', empty: true },
  { path: '/caregiver/profile-edit' },
  { path: '/caregiver/settings' },
  { path: '/caregiver/security' },
]
