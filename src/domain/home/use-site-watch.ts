import { queryOptions, useQuery } from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'
import { readIfChanged } from '@/core/api/request'
import type { SiteConfig } from './site-config'

/** The public settings. Unchanged ones cost an empty answer. */
export const siteConfig = (cityId?: number) =>
  queryOptions({
    queryKey: ['site-watch', cityId],
    queryFn: ({ client, queryKey }) =>
      readIfChanged('/api/v1/catalog/site-config', client.getQueryData<SiteConfig>(queryKey), {
        query: { cityId },
      }),
  })

/**
 * Follows one part of the site configuration while the screen is in front. All who watch one city share one read, and each is drawn again only when its part has changed.
 */
export function useSiteWatch<Part>(
  select: (site: SiteConfig) => Part,
  { cityId, period = 3000 }: { cityId?: number; period?: number } = {},
) {
  return useQuery({
    ...siteConfig(cityId),
    select,
    enabled: useIsFocused(),
    refetchInterval: period,
    refetchOnWindowFocus: false,
  }).data
}
