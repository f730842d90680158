import { versioned } from '../core/etag'
import type { Area } from '../core/platform'
import { saveSetting, settings } from '../core/settings'
import { siteSettings } from './site-settings'

/** The fields of the public document and the settings that they show. */
const SITE_FIELDS = {
  homeBlocks: 'home_blocks',
  socialLogin: 'social_login',
  filing: 'site_filing',
  hqCity: 'hq_city',
  platformInfo: 'platform_info',
}

export const siteConfig: Area = {
  name: 'site-config',
  routes(api) {
    api.get('/api/v1/catalog/site-config', 'public', ({ db, request }) => {
      const site: Record<string, unknown> = {}
      let version = 0
      for (const [field, key] of Object.entries(SITE_FIELDS)) {
        const setting = db(settings).find({ key })
        if (!setting) continue
        site[field] = setting.value
        version = Math.max(version, setting.id)
      }
      return versioned(request, version, { version, ...site })
    })
  },
  seed(db) {
    for (const [key, value] of Object.entries(siteSettings)) saveSetting(db, key, value)
  },
}
