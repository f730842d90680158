import type { Area } from '../core/platform'

export const env: Area = {
  name: 'env',
  routes(api) {
    api.get('/api/v1/meta/env', 'public', () => ({ env: 'test' }))
  },
}
