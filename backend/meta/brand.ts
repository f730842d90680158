import type { Area } from '../core/platform'
import { readSetting } from '../core/settings'
import { fileAddress } from '../files/stored-files'

/** What the apps call themselves. What is empty, they fill in with their own. */
export const brand: Area = {
  name: 'brand',
  routes(api) {
    api.get('/api/v1/meta/brand', 'public', ({ db, ...asked }) => {
      const { app_name = '', icon_key } = (readSetting(db, 'brand') ?? {}) as Record<string, string>
      return { app_name, icon_url: icon_key ? fileAddress(asked, icon_key) : '' }
    })
  },
}
