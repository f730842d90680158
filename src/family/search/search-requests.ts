import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { HotRecommendation, ResultItem, SearchAnswer } from './search-result'

type CityId = number | null

export const hotWords = {
  queryKey: ['search', 'hot-words'],
  queryFn: async () => {
    const answer = await api<{ hotWords?: string[] } | null>('/api/v1/search/hot-words')
    return safeArray(answer?.hotWords)
  },
}

export const hotRecommendations = (cityId: CityId) => ({
  queryKey: ['search', 'hot-recs', cityId],
  queryFn: async () => {
    const path = withQuery('/api/v1/search/hot-recs', { cityId })
    return safeArray((await api<{ items?: HotRecommendation[] } | null>(path))?.items)
  },
})

export async function fetchSuggestions(keyword: string, cityId: CityId) {
  const path = withQuery('/api/v1/search/suggest', { keyword, cityId })
  return safeArray((await api<{ suggestions?: string[] } | null>(path))?.suggestions)
}

export async function fetchResults(keyword: string, cityId: CityId): Promise<SearchAnswer> {
  const answer = await api<SearchAnswer | null>(withQuery('/api/v1/search', { keyword, cityId }))
  return {
    corrected: answer?.corrected || null,
    blocked: answer?.blocked === true,
    groups: safeArray(answer?.groups),
  }
}

/** For the statistics of the search: nobody waits for it. */
export function logOpened(keyword: string, { type, id }: ResultItem, cityId: CityId) {
  const path = withQuery('/api/v1/search/click', { cityId })
  api(path, { method: 'POST', body: { keyword, type, id } }).catch(() => {})
}

function withQuery(path: string, values: Record<string, string | CityId>) {
  const pairs = Object.entries(values).flatMap(([name, value]) =>
    value === null ? [] : `${name}=${encodeURIComponent(value)}`,
  )
  return pairs.length > 0 ? `${path}?${pairs.join('&')}` : path
}
