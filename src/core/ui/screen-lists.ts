import { isValidElement, type ReactElement, type ReactNode } from 'react'
import { FlatList, Modal, ScrollView, type ScrollViewProps, SectionList } from 'react-native'

export type ListElement = ReactElement<ScrollViewProps>

const LISTS: unknown[] = [ScrollView, FlatList, SectionList]

/**
 * A component of our own says by its static `screenRole` what a screen needs to know of it: a
 * 'list' scrolls up and down by itself, a 'layer' lies above the screen.
 */
const roleOf = (type: unknown) => (type as { screenRole?: 'list' | 'layer' }).screenRole

/** A vertical list of the platform. */
export function isVerticalList(node: ReactNode): node is ListElement {
  return (
    isValidElement<ScrollViewProps>(node) && LISTS.includes(node.type) && !node.props.horizontal
  )
}

/** Whether the elements that are written here hold a vertical list; components are not looked into. */
export function holdsVerticalList(node: ReactNode): boolean {
  if (Array.isArray(node)) return node.some(holdsVerticalList)
  if (!isValidElement<{ children?: ReactNode }>(node)) return false
  if (node.type === Modal || roleOf(node.type) === 'layer') return false
  return (
    isVerticalList(node) || roleOf(node.type) === 'list' || holdsVerticalList(node.props.children)
  )
}
