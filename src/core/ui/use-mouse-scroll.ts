import type { ScrollView } from 'react-native'

/** Does nothing: fingers move a scroll view by themselves. */
export function useMouseScroll(_scroller: ScrollView | null, _isPaged = false) {}
