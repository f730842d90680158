import { isValidElement, type ReactElement, type ReactNode } from 'react'
import { FlatList, ScrollView, type ScrollViewProps, SectionList } from 'react-native'

export type ListElement = ReactElement<ScrollViewProps>

const LISTS: unknown[] = [ScrollView, FlatList, SectionList]

/**
 * What a screen needs to know of a component of our own, which says it by its static `screenRole`:
 * a 'list' scrolls up and down by itself, a 'layer' lies above the screen.
 */
const roleOf = (type: unknown) => {
  const { screenRole, displayName } = type as {
    screenRole?: 'list' | 'layer'
    displayName?: string
  }
  // The modal is known by its name: browsers would load the platform's own for this question alone.
  return displayName === 'Modal' ? 'layer' : screenRole
}

/** Whether an element is a vertical list of the platform. */
export function isVerticalList(node: ReactNode): node is ListElement {
  return (
    isValidElement<ScrollViewProps>(node) && LISTS.includes(node.type) && !node.props.horizontal
  )
}

/** Whether the elements that are written here hold a vertical list; components are not looked into. */
export function holdsVerticalList(node: ReactNode): boolean {
  if (Array.isArray(node)) return node.some(holdsVerticalList)
  if (!isValidElement<{ children?: ReactNode }>(node)) return false
  if (roleOf(node.type) === 'layer') return false
  return (
    isVerticalList(node) || roleOf(node.type) === 'list' || holdsVerticalList(node.props.children)
  )
}
