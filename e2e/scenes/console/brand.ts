import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/admin/brand' },
  {
    path: '/admin/brand',
    note: 'agreement picker',
    steps: (page) => page.getByRole('button', { name: '更换', exact: true }).first().click(),
  },
  { path: '/branch/brand', as: 'hq' },
  { path: '/admin/support-phones' },
  { path: '/admin/support-phones', note: 'import', steps: tap('批量导入') },
  { path: '/branch/support-phones' },
]
