import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/family/elders', empty: true },
  { path: '/family/elders', note: 'new', steps: tap('+ 建档') },
  { path: '/family/addresses', empty: true },
  { path: '/family/addresses', note: 'new', steps: tap('+ 添加') },
  { path: '/family/benefits', reads: false },
  { path: '/family/coupons', empty: true },
  { path: '/family/coupons', note: 'centre', reads: true, steps: tap('领券中心') },
  { path: '/family/invoices', empty: true, stage: (levers) => levers.addSavedDetails(undefined) },
  { path: '/family/invoices', note: 'new', steps: tap('新增') },
  {
    path: '/family/pay-methods',
    empty: true,
    stage: (levers) => levers.addSavedDetails(undefined),
  },
  { path: '/family/pay-methods', note: 'new', steps: tap('添加支付方式') },
  { path: '/family/pay-contract', reads: false },
]
