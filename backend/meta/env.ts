import type { Area } from '../core/platform'

/** "prod" in production: there no answer carries what only tests may know. */
const environment = () => process.env.BACKEND_ENV ?? 'test'

export const isProduction = () => environment() === 'prod'

export const env: Area = {
  name: 'env',
  routes(api) {
    api.get('/api/v1/meta/env', 'public', () => ({ env: environment() }))
  },
}
