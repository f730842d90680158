import { queryOptions } from '@tanstack/react-query'
import { read, readList, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import type { HotRecommendation, ResultItem, SearchAnswer } from './search-result'

type CityId = number | null

export const hotWords = {
  queryKey: ['search', 'hot-words'],
  queryFn: () => readList<string>('/api/v1/search/hot-words', { at: 'hotWords' }),
}

export const hotRecommendations = (cityId: CityId) => ({
  queryKey: ['search', 'hot-recs', cityId],
  queryFn: () =>
    readList<HotRecommendation>('/api/v1/search/hot-recs', { at: 'items', query: { cityId } }),
})

export const fetchSuggestions = (keyword: string, cityId: CityId) =>
  readList<string>('/api/v1/search/suggest', { at: 'suggestions', query: { keyword, cityId } })

/** One search. `number` counts those of one visit: the same word again is another search. */
export type Search = { keyword: string; cityId: CityId; number: number }

/**
 * What a search finds. The backend counts every search: one that has been answered is not read
 * again.
 */
export const searchResults = ({ keyword, cityId, number }: Search) =>
  queryOptions({
    queryKey: ['search', 'results', keyword, cityId, number],
    queryFn: async (): Promise<SearchAnswer> => {
      const answer = await read<SearchAnswer>('/api/v1/search', { query: { keyword, cityId } })
      return {
        corrected: answer.corrected || null,
        blocked: answer.blocked === true,
        groups: safeArray(answer.groups),
      }
    },
    staleTime: 'static',
    gcTime: 0,
  })

/** Tells which result was opened, for the statistics of the search: nobody waits for it. */
export function logOpened(keyword: string, { type, id }: ResultItem, cityId: CityId) {
  write('/api/v1/search/click', { query: { cityId }, body: { keyword, type, id } }).catch(() => {})
}
