import { queryOptions } from '@tanstack/react-query'
import { read } from '@/core/api/request'
import { safeRender } from '@/core/format/format'
import { siteConfig } from '@/domain/home/use-site-watch'
import { supportPhones } from '../support-phones'

/**
 * The hotlines of a city. Where none is configured at all, the platform's switchboard stands in.
 */
export const hotlines = (cityId: number | null) =>
  queryOptions({
    queryKey: ['hotlines', cityId],
    async queryFn({ client }) {
      const groups = await client.fetchQuery(supportPhones(cityId))
      if (groups.city.length + groups.hq.length > 0) return { ...groups, fallback: [] }
      const site = await client.fetchQuery(siteConfig()).catch(() => undefined)
      const phone = safeRender(site?.platformInfo?.supervisePhone).trim()
      return {
        ...groups,
        fallback: phone ? [{ id: 'fallback', phone, label: '总部客服热线' }] : [],
      }
    },
  })

type InCity = { city_id?: number | null }

export const caregiverCity = queryOptions({
  queryKey: ['hotlines-caregiver-city'],
  async queryFn() {
    const me = await read<InCity & { caregiver?: InCity }>('/api/v1/caregiver/me')
    return me.caregiver?.city_id ?? me.city_id ?? null
  },
})
