import { cloneElement, type ReactElement, type Ref } from 'react'
import {
  type FlatListProps,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  type ViewStyle,
} from 'react-native'
import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewRef,
} from 'react-native-keyboard-controller'
import { useResolveClassNames, withUniwind } from 'uniwind'
import type { ListElement } from './screen-lists'

const KeyboardAware = withUniwind(KeyboardAwareScrollView)

const BEHAVIOUR = {
  keyboardShouldPersistTaps: 'handled',
  keyboardDismissMode: 'on-drag',
} as const

/** A scroll view that keeps the focused field above the on-screen keyboard. */
export function KeyboardScroll({ ref, ...props }: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  return (
    <KeyboardAware
      {...BEHAVIOUR}
      {...props}
      ref={ref as Ref<KeyboardAwareScrollViewRef>}
      bottomOffset={100}
    />
  )
}

/**
 * Keeps the focused field above the keyboard in a list that a screen brings along; its last row
 * ends `bottom` above the edge.
 */
export function KeyboardList({ list, bottom }: { list: ListElement; bottom: number }) {
  const { contentContainerClassName = '', contentContainerStyle } = list.props
  const style = StyleSheet.flatten(contentContainerStyle)
  const own = { ...(useResolveClassNames(contentContainerClassName) as ViewStyle), ...style }
  const padding = own.paddingBottom ?? own.paddingVertical ?? own.padding
  const props = {
    ...BEHAVIOUR,
    ...list.props,
    contentContainerStyle: {
      ...style,
      paddingBottom: (typeof padding === 'number' ? padding : 0) + bottom,
    },
  }
  if (list.type === ScrollView) return <KeyboardScroll {...props} />
  return cloneElement(list as ReactElement<Partial<FlatListProps<unknown>>>, {
    renderScrollComponent: (scroll: ScrollViewProps) => <KeyboardScroll {...scroll} />,
    ...props,
  })
}
