import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'

type Filtered<Filters> = {
  page: number
  filters: Filters
  turnTo: (page: number, changes?: Partial<Filters>) => void
}

/**
 * What stands typed above a list counts from its next read on, applied or not: a turned page, a
 * return to the screen, or `catchUp` after an action.
 */
export function useTypedAlong<Filters extends object>(
  list: Filtered<Filters>,
  typed: Partial<Filters>,
) {
  const isAhead = Object.entries(typed).some(
    ([name, text]) => list.filters[name as keyof Filters] !== text,
  )
  const turnTo = (page: number) => list.turnTo(page, typed)
  const isFocused = useIsFocused()
  const onReturn = useEffectEvent(() => isAhead && turnTo(1))
  useEffect(() => {
    if (isFocused) onReturn()
  }, [isFocused])
  return { turnTo, catchUp: () => void (isAhead && turnTo(list.page)) }
}
