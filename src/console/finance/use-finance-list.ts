import type { QueryKey, UseQueryOptions } from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { type Listed, type Paging, useList } from '@/console/kit'

/**
 * `useList` for figures. Whoever comes back finds the first page, and where a new page cannot be
 * read the old one goes: it may be another city's or another range's.
 */
export function useFinanceList<
  Answer extends Listed<unknown>,
  Filters extends object,
  Key extends QueryKey,
>(
  request: (asked: Filters & Paging) => UseQueryOptions<Answer, Error, Answer, Key>,
  start: Filters,
) {
  const list = useList(request, start)
  const isFocused = useIsFocused()
  const rewind = useEffectEvent(() => list.page > 1 && list.turnTo(1))
  useEffect(() => {
    if (isFocused) rewind()
  }, [isFocused])
  const hasFailed = list.isOutdated && !!list.query.error
  return hasFailed ? { ...list, answer: undefined, rows: undefined, total: 0 } : list
}
