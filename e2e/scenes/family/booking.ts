import type { Scene } from '../../screens/scene'

export const scenes: Scene[] = [
  { path: '/family/category?categoryId=1' },
  { path: '/family/category?categoryId=2', note: 'medical' },
  { path: '/family/category?categoryId=6', note: 'activities' },
  { path: '/family/booking?itemIds=24,28', empty: true },
  { path: '/family/booking?categoryId=6', note: 'choosing' },
  { path: '/family/booking?itemIds=24,48', note: 'not to be mixed' },
  { path: '/family/packages' },
  { path: '/family/package?id=1' },
  { path: '/family/activity?itemId=90' },
  {
    path: '/family/activity?itemId=90',
    note: 'agreement',
    async steps(page) {
      await page
        .getByText(/^剩 \d+ 名额$/)
        .first()
        .click()
      await page.getByText('《活动报名电子协议》').click()
    },
  },
  { path: '/family/consult?key=consult-legal', reads: false },
]
