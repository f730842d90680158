import { useEffect, useRef } from 'react'
import type { ScrollView } from 'react-native'
import { onCaregiverTabReselect } from '../work/shell/tab-reselect'

/** The `ref` of a tab's page: a press on its own entry scrolls it to the top. */
export function useTopOnReselect() {
  const page = useRef<ScrollView>(null)
  useEffect(
    () => onCaregiverTabReselect(() => page.current?.scrollTo({ y: 0, animated: true })),
    [],
  )
  return page
}
