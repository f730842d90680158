import { type Scene, tap } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/', readme: 'home' },
  { path: '/', note: 'guest', as: null },
  { path: '/', note: 'cities', steps: tap('城市：') },
  { path: '/family/services' },
  { path: '/family/search', reads: false },
  {
    path: '/family/search',
    note: 'found',
    reads: true,
    async steps(page) {
      await page.getByRole('textbox').or(page.getByRole('searchbox')).fill('助浴')
      await page.keyboard.press('Enter')
    },
  },
]
