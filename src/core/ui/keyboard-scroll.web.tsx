import { cloneElement, type Ref } from 'react'
import { ScrollView, type ScrollViewProps } from 'react-native'
import type { ListElement } from './screen-lists'

// Browsers bring a focused field into view by themselves. They must not close the keyboard on
// scrolling: opening it scrolls.
const BEHAVIOUR = { keyboardShouldPersistTaps: 'handled' } as const

export function KeyboardScroll(props: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  return <ScrollView {...BEHAVIOUR} {...props} />
}

export function KeyboardList({ list }: { list: ListElement; bottom: number }) {
  return cloneElement(list, { ...BEHAVIOUR, ...list.props })
}
